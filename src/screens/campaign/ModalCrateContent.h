#pragma once
#include "engine/core/Routine.h"
#include "engine/sound/Sound.h"
#include "foundation/records/JSONSerializable.h"
#include "gui/boxes/FadingBox.h"

#include <memory>
#include <string>
#include <vector>

class GUICard;
class GUICardRotator;
class PackInfo;
class ServerCard;
class ServerCardCrate;
namespace engine {
class Image;
class Label;
}  // namespace engine

// What a crate or a pack of cards may hold, before it is opened.
class ModalCrateContent : public FadingBox {
  public:
    using Part = engine::Ref<engine::Object>;
    using LabelPart = engine::Ref<engine::Label>;
    using CardPointer = std::shared_ptr<ServerCard>;
    static engine::Ref<ModalCrateContent> Instance;

    // ---- set in the layout; to hide a label, hide its parent, unless said otherwise ----
    std::shared_ptr<engine::Sound> SoundShow{};
    Part SlotTemplate{}, SlotsContainer{};  // for the contents of a crate
    LabelPart TitleLabel{};
    engine::Ref<engine::Image> TitleImage{};
    LabelPart Message{};  // explains the reward of a clan quest; hidden by itself, not by its parent
    Part Background{};    // shown behind a pack, or a crate that is shown as one
    LabelPart TitlePackLabel{}, SubTitlePackLabel{};
    LabelPart MessagePack{}, MessagePackCustom{};
    engine::Ref<GUICardRotator> CardListRotate{};
    LabelPart RatesInfoLabel{};            // hidden by itself: its parent also holds the rates
    std::vector<LabelPart> RatesLabels{};  // the odds of each rarity, from the most common one

    void Show(const CardPointer& card);  // opens no box for a pack that the rules do not list

    void OnBack() override;
    void OnHide() override;
    void DoAwake() override { Wake(*this); }

  private:
    engine::Routine Open(CardPointer card);
    void HideAll();
    void ShowCrate(const ServerCard& card, const ServerCardCrate* crate);
    void AddSlot(const ServerCardCrate& crate, int32_t slot);
    void ShowAsPack(const ServerCardCrate& crate);
    void ShowPack(const PackInfo& pack);
    void ShowPackTitle(const std::string& title, const std::string& subtitle);

    engine::RoutineHandle _opening{};
};

#pragma once
#include "engine/core/Routine.h"
#include "gui/elements/GUIElement.h"
#include "gui/elements/IGUIModalScreen.h"

#include <functional>
#include <memory>
#include <vector>

class GUICard;
class PopupAnimText;
class ServerCard;
struct IItemList;
namespace engine {
class Label;
class LayoutGroup;
}  // namespace engine

// One card, large, with tooltips for the cards that its text names. Card widgets open it through CardBoxes.
class ModalCardDisplay : public GUIElement, public IGUIModalScreen {
  public:
    using Part = engine::Ref<engine::Object>;
    using LabelPart = engine::Ref<engine::Label>;
    using CardPointer = std::shared_ptr<ServerCard>;
    static engine::Ref<ModalCardDisplay> Instance;

    // ---- set in the layout ----
    Part CardAnchor{}, CardAnchorB0{}, ArrowImage{};  // CardAnchorB0: the card before its upgrade
    Part Signs{};                                     // a row to explain each sign that a card may have
    Part TooltipContainer{};
    engine::Ref<PopupAnimText> TooltipTemplate{};
    Part ButtonConsume{};
    Part PanelExtraInfo{};
    engine::Ref<engine::LayoutGroup> PanelExtraInfoLayout{};
    LabelPart PanelExtraInfoTitle{}, ExtraInfoTextGeneral{};  // to hide ExtraInfoTextGeneral, hide its parent
    Part PanelExtraInfoBattlefieldGold{}, PanelExtraInfoBattlefieldBanner{};
    // To hide one of these labels, hide its parent.
    LabelPart PanelExtraInfoBattlefieldAlly{}, PanelExtraInfoBattlefieldLandmark{};
    Part CardRecipeContainer{};
    std::vector<Part> CardRecipeAnchors{};
    std::vector<LabelPart> CardRecipeNumbers{};

    // `from`: the list in which the card was tapped. If it has the tag "upgrade", the box shows the card
    // before and after its upgrade; with "craft", the card and its recipe.
    void Show(const CardPointer& card, const IItemList* from = nullptr);
    void ShowConsumeButton(std::function<void(const CardPointer&)> consume);  // call it right after Show
    void ClickConsume();

    void OnSubmit() override {}
    void OnBack() override { Hide(); }
    void DoAwake() override;

  private:
    void Clear();
    void ShowUpgrade();
    void ShowRecipe();
    void ShowSigns();
    void ShowTooltips();
    engine::Routine ShowExtraInfo();

    CardPointer _card{}, _card2{};
    engine::Ref<GUICard> _guiCard{}, _guiCard2{};
    std::function<void(const CardPointer&)> _clickConsumeCallback{};
};

#pragma once
#include "engine/sound/Sound.h"
#include "gui/boxes/FadingBox.h"

#include <memory>

class ScrollInfinite;
namespace engine {
class Label;
}

// Who has raided the player's keep, and how it went.
class ModalRaidsPanel : public FadingBox {
  public:
    enum class ShowType { NewDefenses, Attacks, Defenses, All };
    static engine::Ref<ModalRaidsPanel> Instance;

    // ---- set in the layout ----
    engine::Ref<engine::Label> Title{};
    engine::Ref<ScrollInfinite> RaidsList{};
    engine::Ref<engine::Label> MessageLabel{};  // in place of an empty list
    std::shared_ptr<engine::Sound> SoundShow{};

    void Show(ShowType type);  // marks all raids as seen

    void OnBack() override { Hide(); }
    void DoAwake() override { Wake(*this); }
};

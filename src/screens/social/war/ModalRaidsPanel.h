#pragma once
#include "engine/sound/Sound.h"
#include "gui/boxes/FadingBox.h"

#include <memory>

class ScrollInfinite;
namespace engine {
class Label;
}

// A box that lists the raids on the player's keep, with their results.
class ModalRaidsPanel : public FadingBox {
  public:
    enum class ShowType { NewDefenses, Attacks, Defenses, All };
    static engine::Ref<ModalRaidsPanel> Instance;

    // ---- set in the layout ----
    engine::Ref<engine::Label> Title{};
    engine::Ref<ScrollInfinite> RaidsList{};
    engine::Ref<engine::Label> MessageLabel{};  // shown if there are no raids
    std::shared_ptr<engine::Sound> SoundShow{};

    void Show(ShowType type);  // marks all raids as seen

    void OnBack() override { Hide(); }
    void DoAwake() override { Wake(*this); }
};

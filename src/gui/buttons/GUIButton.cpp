/*
 * Extends engine::Button with a click sound and its own look changes. A click plays at most one
 * sound and then goes on to the base class. A look change takes one of two paths: with
 * TransitionSiblings in Tint mode it fades a cached list of graphics and stops there, otherwise it
 * prepares the animator, if there is one, and leaves the rest to Button.
 */
#include "gui/buttons/GUIButton.h"

#include "engine/animation/Animator.h"
#include "engine/authored/Registry.h"
#include "engine/core/Clock.h"
#include "engine/ui/Label.h"
#include "foundation/sound/AudioUtil.h"
#include "foundation/sound/SoundConfig.h"

#include <cmath>

AUTHORED(GUIButton, Button, Content, Highlight, PlayClickSound, ClickSound, ClickSoundVolume,
         TransitionSiblings);

namespace {

// One pulse cycle in unscaled seconds; "TimeOffset" is given as a fraction of it.
constexpr double PulseSeconds = 4;

}  // namespace

void GUIButton::SetActive(bool active) {
    if (Content) Content->SetActive(active);
}

void GUIButton::SetLabel(const std::string& text) {
    for (engine::Label* label : Host().GetAllBelow<engine::Label>()) label->SetText(text);
}

void GUIButton::SetEnabled(bool enabled, bool instant) {
    SetInteractable(enabled);
    // An instant change applies the look directly, without waiting for a fade.
    if (instant) ChangeLook(enabled ? engine::Look::Normal : engine::Look::Disabled, true);
}

// The list is gathered once for each TargetGraphic and kept, so graphics added below the same
// target later are not in it. A null target gives an empty list.
const std::vector<engine::Ref<engine::Graphic>>& GUIButton::Graphics() {
    if (_graphicsOf == TargetGraphic) return _graphics;
    _graphics.clear();
    _graphicsOf = TargetGraphic;
    if (TargetGraphic)
        for (engine::Graphic* graphic :
             TargetGraphic->Host().GetAllBelow<engine::Graphic>(engine::Parts::All))
            _graphics.emplace_back(graphic);
    return _graphics;
}

void GUIButton::OnPointerClick(const engine::PointerEvent& event) {
    // The button's own ClickSound wins over the shared one, and PlayClickSound = false silences
    // both.
    if (PlayClickSound && ClickSound)
        AudioUtil::PlayClipAt(ClickSound, {0, 0, 0}, ClickSoundVolume);
    else if (PlayClickSound)
        SoundConfig::Play(&SoundConfig::ButtonClick, ClickSoundVolume);
    Button::OnPointerClick(event);
}

void GUIButton::ChangeLook(engine::Look look, bool instant) {
    if (TransitionSiblings && Mode == engine::LookMode::Tint) {
        // Nothing is tinted while the button is hidden, and the base class is not called either.
        if (!Host().IsActiveInTree()) return;
        const engine::ColorBlock& block = Colors();
        const engine::Color color = block.Of(look);
        const float m = block.Multiplier;
        // The multiplier scales red, green and blue but not alpha: a red of 0.4 with a multiplier
        // of 2 gives 0.8, and the opacity stays as it was.
        _tintColor = {color.R * m, color.G * m, color.B * m, color.A};
        for (const auto& graphic : Graphics())
            if (graphic) graphic->FadeTint(_tintColor, instant ? 0 : block.FadeTime);
        return;
    }
    engine::Animator* animator =
        Mode == engine::LookMode::Animation ? Host().Get<engine::Animator>() : nullptr;
    if (animator) {
        animator->SetBool("Pulse", Highlight);
        // The offset comes from the shared clock, so buttons that become Normal at different times
        // get the same phase. At 10 s it is fmod(10, 4) / 4 = 0.5. The remainder is taken in
        // double, before the cast, to stay exact after a long run.
        if (look == engine::Look::Normal)
            animator->SetFloat(
                "TimeOffset",
                static_cast<float>(std::fmod(engine::Clock::UnscaledTime(), PulseSeconds) / PulseSeconds));
    }
    Button::ChangeLook(look, instant);
}

#include "gui/boxes/FadingBox.h"

#include "engine/core/Clock.h"
#include "gui/elements/UIFader.h"

void FadingBox::TakeFader() { _fader = Host().Get<UIFader>(); }

void FadingBox::FadeIn(bool interrupt) {
    WidgetRoot::Instance().RegisterModalScreen(*this);
    // A box that is on its way out comes back whole.
    _fader->Fade(0, 0.3F, 0, 1, interrupt || _leaving, {});
    _leaving = false;
}

void FadingBox::FadeOut(float seconds) {
    _leaving = true;
    WidgetRoot::Instance().DeregisterModalScreen(*this);
    _fader->Fade(0, seconds, 1, 0, false, {});
}

void FadingBox::HideAtOnce() {
    _leaving = false;
    if (_fader) _fader->SetOpacity(0);
}

void FadingBox::Hold(bool isHeld) {
    _heldSince = isHeld ? std::optional(engine::Clock::UnscaledTime()) : std::nullopt;
}

bool FadingBox::IsHeld() const {
    constexpr double Longest = 30;
    return _heldSince && engine::Clock::UnscaledTime() < *_heldSince + Longest;
}

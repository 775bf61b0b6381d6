#include "gui/boxes/FadingBox.h"

#include "engine/core/Completions.h"
#include "gui/elements/UIFader.h"
#include "gui/screens/GUIRoot.h"

#include <algorithm>

// ---- one question after the other -------------------------------------------------------------------------

void FadingBox::WhenFree(std::string question, std::function<void()> show) {
    if (IsOpen())
        _waiting.push_back({std::move(question), std::move(show)});
    else
        show();
}

bool FadingBox::IsWaiting(const std::string& question) const {
    return std::ranges::any_of(_waiting, [&](const Waiting& one) { return one.Question == question; });
}

void FadingBox::ForgetWaiting(const std::function<bool(const std::string& question)>& isMeant) {
    std::erase_if(_waiting, [&](const Waiting& one) { return isMeant(one.Question); });
}

// Shows the next waiting question, a frame later, as the player's answer may open another box first.
void FadingBox::LetNextCome() {
    if (_waiting.empty()) return;
    engine::Completions::Post([self = engine::Ref(*this)] {
        if (self) self->ShowNext();
    });
}

void FadingBox::ShowNext() {
    if (IsOpen() || _waiting.empty()) return;
    const Waiting next = std::move(_waiting.front());
    _waiting.pop_front();
    next.Show();
}

// ---- fading in and out ------------------------------------------------------------------------------------

void FadingBox::TakeFader() { _fader = Host().Get<UIFader>(); }

void FadingBox::FadeIn(bool interrupt) {
    WidgetRoot::Instance().RegisterModalScreen(*this);
    // A box that is fading out fades in from the start.
    _fader->Fade(0, 0.3F, 0, 1, interrupt || _leaving, {});
    _leaving = false;
}

void FadingBox::FadeOut(float seconds) {
    _leaving = true;
    WidgetRoot::Instance().DeregisterModalScreen(*this);
    _fader->Fade(0, seconds, 1, 0, false, {});
    LetNextCome();
}

void FadingBox::HideAtOnce() {
    _leaving = false;
    if (_fader) _fader->SetOpacity(0);
    LetNextCome();
}

void FadingBox::Hold(bool isHeld) {
    _isLetGo = false;
    _hold.Stop();
    if (isHeld) _hold = engine::StartRoutineFor(Host(), LetGo());
}

engine::Routine FadingBox::LetGo() {
    constexpr double Longest = 30;
    co_await engine::RealSeconds(Longest);
    _isLetGo = true;
    if (GUIRoot::Instance) GUIRoot::Instance->RefreshStandardButtons();  // the back button shows again
}

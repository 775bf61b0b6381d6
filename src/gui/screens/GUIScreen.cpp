#include "gui/screens/GUIScreen.h"

#include "engine/authored/Registry.h"
#include "engine/core/Untold.h"
#include "foundation/sound/SoundConfig.h"
#include "gui/screens/DelayedTap.h"
#include "gui/screens/GUIElementHidden.h"
#include "gui/screens/GUIRoot.h"

#include <algorithm>

AUTHORED(GUIScreen, GUIElement, OnShowScreen, ScreenContent, ShowBackButton, OwnBackButton, ShowResources,
         BackClickToParent, DefaultChildScreen, TabButtonToScreen, ScreenName, Music, MusicVolume,
         MusicCrossfade, SceneManager, BackScreen, HandleMouseInput, ShowFromClickBack, ShowNoAnimation,
         ClickBack, AnimateShowSlideSound)
    .Member("Show", static_cast<void (GUIScreen::*)()>(&GUIScreen::Show));

engine::Ref<GUIScreen> GUIScreen::_current;
engine::Ref<GUIScreen> GUIScreen::_waitingForSection;

namespace {

// Logs an exception of a notice, so that this screen and the others are still shown and hidden.
template <class Notice>
void Tell(const GUIScreen& screen, Notice&& notice) {
    engine::Guard("telling " + screen.Host().Path(), notice);
}

}  // namespace

// ---- the tree

void GUIScreen::DoAwake() {
    const engine::Object* above = Host().Parent();
    ParentScreen = above ? above->GetAbove<GUIScreen>() : nullptr;
    if (ParentScreen) ParentScreen->RegisterChildScreen(*this);
    _animator = Host().Get<engine::Animator>();
    EnableContent(false);
    Host().SetActive(true);
    OnAwake();
}

void GUIScreen::RegisterChildScreen(GUIScreen& child) { _childScreens.emplace_back(child); }

GUIScreen* GUIScreen::CurrentActiveScreen() { return _current.Get(); }

void GUIScreen::SetCurrentActiveScreen(GUIScreen* screen) {
    _current = screen;
    if (GUIRoot::Instance) GUIRoot::Instance->ChangeScreen(screen);
}

bool GUIScreen::IsVisible() const { return ScreenContent && ScreenContent->IsActiveInTree(); }

bool GUIScreen::IsActive() const { return _current == this && Host().IsActiveInTree(); }

bool GUIScreen::IsBelow(const GUIScreen& other) const {
    for (const GUIScreen* above = ParentScreen.Get(); above; above = above->ParentScreen.Get())
        if (above == &other) return true;
    return false;
}

Vane::SceneManager* GUIScreen::RealSceneManager() const {
    if (OverrideSceneManager) return OverrideSceneManager.Get();
    for (const GUIScreen* screen = this; screen; screen = screen->ParentScreen.Get())
        if (screen->SceneManager) return screen->SceneManager.Get();
    return nullptr;
}

void GUIScreen::EnableContent(bool enabled) {
    if (ScreenContent) ScreenContent->SetActive(enabled);
    if (BackScreen) BackScreen->SetActive(enabled);
}

// ---- showing

void GUIScreen::BeginShow() {
    _inTransition = true;
    if (TabButtonToScreen) TabButtonToScreen->SetInteractable(false);
    Tell(*this, [this] { OnTimerEachSecond(); });
    Tell(*this, [this] { OnShowPre(); });
    OnShowScreen.Raise();
}

void GUIScreen::Show(bool fromClickBack) {
    if (_current == this || _inTransition) return;
    BeginShow();
    const engine::Ref<GUIScreen> old = _current;
    GUIScreen* child = CurrentDefaultChildScreen();
    if (child && fromClickBack) {
        _inTransition = false;
        child->Show(true);
        return;
    }
    // A screen that still waits for its section is replaced: it has never been seen.
    if (_waitingForSection) _waitingForSection->_inTransition = false;
    _waitingForSection = this;

    if (child)
        child->ShowNoAnimation();
    else
        SetCurrentActiveScreen(this);
    const bool wasVisible = old && old->IsBelow(*this);
    if (ParentScreen) Tell(*ParentScreen, [this] { ParentScreen->OnChildShow(*this); });
    for (GUIScreen* above = ParentScreen.Get(); above; above = above->ParentScreen.Get()) {
        above->CallBackHide();
        above->EnableContent(true);
    }
    HideBesideCurrent(fromClickBack ? nullptr : old.Get());

    const auto finish = [self = engine::Ref<GUIScreen>(this), fromClickBack, wasVisible] {
        if (self) self->FinishShow(fromClickBack, wasVisible);
    };
    if (GUIRoot::Instance)
        GUIRoot::Instance->FadeSceneToBlack(_current.Get(), old.Get(), finish);
    else
        finish();
}

void GUIScreen::ShowFromHere() {
    GUIScreen* left = this;  // the screen that back will hide: this one or one above it
    while (left->BackClickToParent && left->ParentScreen) left = left->ParentScreen.Get();
    GUIScreen* here = _current.Get();
    while (here && here->ParentScreen && !left->IsBelow(*here->ParentScreen)) here = here->ParentScreen.Get();
    // A screen that hides loses the widgets that were put into it, so back can't lead to such a screen.
    const auto isGuest = [](const GUIElementHidden* element) { return element->Host().IsActive(); };
    const bool isPlace =
        here && here->ScreenContent &&
        std::ranges::none_of(here->ScreenContent->GetAllBelow<GUIElementHidden>(engine::Parts::All), isGuest);
    Show();
    if (isPlace && here != left && left->ParentScreen &&
        left->ParentScreen->CurrentDefaultChildScreen() != here)
        left->BackTo = here;
}

void GUIScreen::ShowWhenFree() {
    _waitsToShow.Stop();
    if (_inTransition)
        _waitsToShow = engine::StartRoutineFor(*this, ShowAfterTransition());
    else
        Show();
}

engine::Routine GUIScreen::ShowAfterTransition() {
    co_await engine::Until([this] { return !_inTransition; });
    Show();
}

void GUIScreen::FinishShow(bool fromClickBack, bool wasVisible) {
    if (_waitingForSection == this) _waitingForSection = nullptr;
    StartShowAnimation(fromClickBack);
    _inTransition = false;
    Tell(*this, [&] { OnShow(wasVisible); });
}

void GUIScreen::ShowNoAnimation() {
    CallBackHide();
    BeginShow();
    Host().SetActive(true);
    EnableContent(true);
    if (GUIScreen* child = CurrentDefaultChildScreen())
        child->ShowNoAnimation();
    else
        SetCurrentActiveScreen(this);
    _inTransition = false;
    Tell(*this, [this] { OnShow(false); });
}

void GUIScreen::StartShowAnimation(bool fromClickBack) {
    CallBackHide();
    if (!_animator || !_animator->IsReady()) {
        EnableContent(true);
        Tell(*this, [this] { OnAnimateShowDone(); });
        return;
    }
    if (ParentScreen) Tell(*ParentScreen, [this] { ParentScreen->OnChildAnimateShow(); });
    EnableContent(true);
    _animator->SetTrigger(fromClickBack ? "ShowBack" : "Show");
}

// ---- hiding

// Hides all screens that are not on the path down to the current one: the branch that was left, even if it
// still waited for its section, and screens that quick taps have left open.
void GUIScreen::HideBesideCurrent(const GUIScreen* left) {
    const auto isOnWay = [](const GUIScreen& screen) {
        return _current && (_current == &screen || _current->IsBelow(screen));
    };
    for (engine::Ref<GUIScreen> above = _current; above; above = above->ParentScreen) {
        const auto children = above->_childScreens;
        for (const auto& child : children) {
            if (!child || child->_hideAnimationRuns || isOnWay(*child)) continue;
            const bool wasLeft = left && (left == child.Get() || left->IsBelow(*child));
            if (wasLeft || child->IsVisible()) child->StartHideAnimation(false);
        }
    }
}

void GUIScreen::BeginHide() {
    engine::Untold::TellAll();
    _inTransition = true;
    BackTo = nullptr;
    if (TabButtonToScreen) TabButtonToScreen->SetInteractable(true);
    // The player is on his way to another screen: no delayed call or tap of this one may lead him off.
    for (GUIScreen* screen : Host().GetAllBelow<GUIScreen>()) screen->CancelCalls();
    for (DelayedTap* widget : Host().GetAllBelow<DelayedTap>()) widget->DropTap();
    Tell(*this, [this] { OnHidePre(); });
}

void GUIScreen::StartHideAnimation(bool fromClickBack) {
    BeginHide();
    if (!_animator || !_animator->IsReady()) {
        EndHide(true);
        return;
    }
    _hideAnimationRuns = true;
    _animator->SetTrigger(fromClickBack ? "HideBack" : "Hide");
}

// Cancels the hiding of a screen that is to show again, by itself or with a screen below it.
void GUIScreen::CallBackHide() {
    if (!_hideAnimationRuns) return;
    _hideAnimationRuns = _inTransition = false;
    if (_animator) _animator->Reset();
}

void GUIScreen::HideAnimationDone() {
    if (_hideAnimationRuns) EndHide(true);  // false if the screen was already hidden with its parent
}

void GUIScreen::EndHide(bool wasVisible) {
    _hideAnimationRuns = false;
    const auto children = _childScreens;
    for (const auto& child : children) {
        if (!child) continue;
        child->BeginHide();
        child->EndHide(false);
    }
    EnableContent(false);
    _inTransition = false;
    TellHidden(wasVisible);
}

void GUIScreen::TellHidden(bool wasVisible) {
    if (ScreenContent)
        for (GUIElementHidden* element : ScreenContent->GetAllBelow<GUIElementHidden>(engine::Parts::All))
            if (element->Host().IsActive()) Tell(*this, [element] { element->OnHideFromScreen(); });
    Tell(*this, [&] { OnHide(wasVisible); });
    OnHideScreen.Raise(wasVisible);
}

void GUIScreen::Hide() {
    // This screen is hiding already. To go back again would replace the screen that was shown since.
    if (_hideAnimationRuns) return;
    if (!IsVisible()) {
        EndHide(false);
        return;
    }
    const engine::Ref<GUIScreen> back = BackTo;
    StartHideAnimation(true);
    if (back) return back->Show();
    if (ParentScreen) {
        ParentScreen->Show(true);
        return;
    }
    _inTransition = false;
    TellHidden(true);
}

// ---- back

bool GUIScreen::ReadyForClickBack() {
    if (BackClickToParent && ParentScreen && !ParentScreen->ReadyForClickBack()) return false;
    // Back leads to this child: while it is still leaving, it could not be shown again.
    const GUIScreen* child = CurrentDefaultChildScreen();
    return !_inTransition && !(child && child->_inTransition);
}

// Returns whether back may leave this screen and each parent to which BackClickToParent hands the press on.
// If a parent refused only later, its child would stay visible without being the current screen.
bool GUIScreen::MayLeaveByBack() {
    if (_inTransition || (ParentScreen && !ParentScreen->ReadyForClickBack())) return false;
    if (BackTo && BackTo->_inTransition) return false;
    return !BackClickToParent || !ParentScreen || ParentScreen->MayLeaveByBack();
}

void GUIScreen::ClickBack() {
    if (!ShowBackButton || !MayLeaveByBack()) return;
    Tell(*this, [this] { OnClickBack(); });
    if (!BackClickToParent || !ParentScreen) {
        Hide();
        return;
    }
    _current = ParentScreen;  // the parent decides where back leads
    ParentScreen->ClickBack();
}

std::optional<::Music> GUIScreen::GetMusic() const {
    if (Music) return ::Music(Music, MusicVolume);
    return ParentScreen ? ParentScreen->GetMusic() : std::nullopt;
}

void GUIScreen::AnimateShowSlideSound() { SoundConfig::Play(&SoundConfig::ScreenSlide); }

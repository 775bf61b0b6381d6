/*
 * Drives the interface from the top of the canvas. OnCreated wakes the widgets and the 3D
 * sections, OnStarted starts the widgets and fades the scene in, and OnFrame then runs the
 * one-second tick, the error banners, the Escape key and the press tracker. Open boxes are kept in
 * drawing order with the topmost last, and this stack is asked before the current screen who gets
 * a back press and how the back button looks. A change of section goes through black:
 * FadeSceneToBlack starts it, and SceneFadeToBlackDone swaps the sections.
 */
#include "gui/screens/GUIRoot.h"

#include "engine/app/Driver.h"
#include "engine/authored/Registry.h"
#include "engine/core/Clock.h"
#include "engine/core/OneOnly.h"
#include "engine/input/Input.h"
#include "engine/ui/Label.h"
#include "foundation/look/GameConfig.h"
#include "gui/buttons/GUIButton.h"
#include "gui/counters/InfoBarCampaign.h"
#include "gui/resolution/ResolutionBase.h"
#include "gui/screens/GUIScreen.h"
#include "gui/screens/InGameMessage.h"
#include "state/hub/GameManager.h"

#include <algorithm>
#include <cmath>

AUTHORED(GUIRoot, Component, OnTimerEachSecond, ClickCutoffTimer, ClickCutoffDistance, SceneManagerContainer,
         DefaultSceneManager, AnimationPanelNew, AnimationPanelOld, AnimationPanelStatic, SceneFader,
         ButtonBack, ErrorMessage, ResourcePanel, TotalFader, InputBlocker, ConnectionErrorContainer,
         ConnectionErrorLabel, PointerDown, ClickBack, SwitchToChildDone);

using Quillvane::GameManager;

engine::Ref<GUIRoot> GUIRoot::Instance;
engine::Ref<Vane::SceneManager> GUIRoot::CurrentSceneManager;

namespace {

constexpr float SectionFade = 0.25f;
constexpr float MusicFade = 1;
constexpr double SecondsToReadError = 2;  // seconds before the next banner replaces this one

engine::Object& HostOf(IGUIModalScreen& box) { return dynamic_cast<engine::Component&>(box).Host(); }

// The object's place in the order of drawing: an object covers those with smaller places.
std::vector<int> PlaceInScene(const engine::Object& object) {
    // Sibling indices from the top down, so that comparing two vectors compares drawing order: {0,
    // 2} comes before its child {0, 2, 1}, and both before {0, 3}. The topmost object has no
    // parent and adds no index.
    std::vector<int> place;
    for (const engine::Object* each = &object; each->Parent(); each = each->Parent())
        place.insert(place.begin(), each->SiblingIndex());
    return place;
}

std::string CurrentScreenName() {
    const GUIScreen* screen = GUIScreen::CurrentActiveScreen();
    return screen ? screen->Host().Name() : "none";
}

}  // namespace

// ---- waking

void GUIRoot::OnCreated() {
    // A root that does not become the instance sets up nothing.
    if (!engine::BecomeInstance(*this)) return;
    WidgetRoot::Use(this);
    Canvas = Host().GetAbove<engine::Canvas>();
    engine::Driver::Tell("screen", CurrentScreenName);
    WakeWidgets();
    if (InputBlocker) InputBlocker->SetActive(false);
    if (ButtonBack) ButtonBack->SetInteractable(false);
    if (ResourcePanel) ResourcePanel->SetOpacity(0);
    if (ErrorMessage) ErrorMessage->HideNow();
    SetSceneToBlack();
    if (ConnectionErrorContainer) ConnectionErrorContainer->SetActive(false);
    WakeSections();
    GameConfig::Known().Add(this, [this](const GameConfig&) { ChangeUIResolution(); });
}

void GUIRoot::WakeWidgets() {
    for (GUIElement* element : Host().GetAllBelow<GUIElement>(engine::Parts::All))
        _guiElements.emplace_back(element);
    // A widget may destroy itself or others while it wakes.
    for (const auto& element : _guiElements)
        if (element) engine::Guard("waking " + element->Host().Path(), [&] { RegisterGUIElement(*element); });
    // Collected only now, because the widgets may have changed the tree while they woke.
    for (GUIButton* button : Host().GetAllBelow<GUIButton>(engine::Parts::All)) button->Init();
}

void GUIRoot::WakeSections() {
    CurrentSceneManager = DefaultSceneManager;
    if (!SceneManagerContainer) return;
    // Leaves only the default section switched on; without a default, all of them go off.
    for (engine::Object* section : SceneManagerContainer->Children())
        section->SetActive(DefaultSceneManager && section == &DefaultSceneManager->Host());
}

void GUIRoot::RegisterGUIElement(GUIElement& element) {
    element.Init(*this);
    element.DoAwake();
}

void GUIRoot::OnStarted() {
    // The loop runs over a copy, so it stays valid if a widget's start changes the list.
    const auto elements = _guiElements;
    for (const auto& element : elements)
        if (element) engine::Guard("starting " + element->Host().Path(), [&] { element->DoStart(); });
    if (GameManager::Instance) GameManager::Instance->OnInfoLoaded.Add(this, &GUIRoot::TellNews);
    if (SceneFader) SceneFader->Fade(0, 2, 1, 0, true);
}

// ---- frames and input

void GUIRoot::OnFrame() {
    Tick();
    ShowNextError();
    if (engine::Input::WentDown(engine::Key::Escape)) ClickBackKey();
    _press.Step({.Time = ClickCutoffTimer, .Distance = ClickCutoffDistance});
}

void GUIRoot::Tick() {
    const double now = engine::Clock::UnscaledTime();
    if (now < static_cast<double>(_nextUpdate)) return;
    // The next whole second: a tick at 7.3 makes the next one due at 8, and a late one at 10.6
    // makes it 11.
    _nextUpdate = static_cast<int64_t>(std::floor(now)) + 1;
    // A tick may change the screen, and ChangeScreen clears the list, so a copy is walked.
    const auto screens = _visibleScreens;
    for (const auto& screen : screens)
        if (screen) engine::Guard("the tick of a screen", [&] { screen->OnTimerEachSecond(); });
    OnTimerEachSecond.Raise();
}

void GUIRoot::TellNews() {
    const auto elements = _guiElements;
    for (const auto& element : elements)
        if (element && element->IsVisible())
            engine::Guard("news for " + element->Host().Path(), [&] { element->OnNews(); });
}

void GUIRoot::PointerDown() { _press.Begin(); }

GUIScreen* GUIRoot::ScreenForBack() {
    // The order matters: a blocked input stops back even for boxes, and an open box takes the
    // press before any screen can.
    if (InputBlocker && InputBlocker->IsActive()) return nullptr;
    if (IGUIModalScreen* box = ModalScreen()) {
        box->OnBack();
        return nullptr;
    }
    GUIScreen* screen = GUIScreen::CurrentActiveScreen();
    return screen && screen->ShowBackButton && !screen->InTransition() ? screen : nullptr;
}

void GUIRoot::ClickBack() {
    if (GUIScreen* screen = ScreenForBack()) screen->ClickBack();
}

void GUIRoot::ClickBackKey() {
    if (GUIScreen* screen = ScreenForBack()) screen->ClickBackKey();
}

void GUIRoot::InputEnabled(bool enabled) {
    if (InputBlocker) InputBlocker->SetActive(!enabled);
}

// ---- boxes

// Moves the box in front of its open neighbours, and sorts the stack as the scene draws it.
void GUIRoot::RegisterModalScreen(IGUIModalScreen& box) {
    ++box.TimesShown;
    // A box that is shown again while open is taken out first, so it stands in the stack once.
    // Dead entries go too, because HostOf needs a living box.
    std::erase(_modalScreens, &box);
    std::erase(_modalScreens, nullptr);
    engine::Object& host = HostOf(box);
    // Only boxes under the same parent can be passed by sibling index: a box at 1 beside an open
    // one at 3 moves to 3.
    for (const auto& other : _modalScreens)
        if (engine::Object& open = HostOf(*other); open.Parent() == host.Parent())
            host.SetSiblingIndex(std::max(host.SiblingIndex(), open.SiblingIndex()));
    _modalScreens.emplace_back(box);
    // The last entry is now the one drawn in front, which GetActiveModalScreen returns for depth
    // 0.
    std::ranges::stable_sort(_modalScreens, {}, [](const auto& each) { return PlaceInScene(HostOf(*each)); });
    RefreshStandardButtons();
}

void GUIRoot::DeregisterModalScreen(IGUIModalScreen& box) {
    std::erase(_modalScreens, &box);
    if (!HasActiveModalScreens()) {
        // Tells the current screen and then each one above it. The parent is read before the call,
        // since the notice may destroy the screen.
        engine::Ref<GUIScreen> screen = GUIScreen::CurrentActiveScreen();
        while (screen) {
            const engine::Ref<GUIScreen> above = screen->ParentScreen;
            engine::Guard("closing the last box", [&] { screen->AllModalClosed(); });
            screen = above;
        }
    }
    RefreshStandardButtons();
}

IGUIModalScreen* GUIRoot::GetActiveModalScreen(int depth) {
    std::erase(_modalScreens, nullptr);  // boxes that were destroyed while they were open
    const int count = static_cast<int>(_modalScreens.size());
    // With three boxes open, depth 0 gives index 2 and depth 2 gives index 0; other depths give
    // null.
    return depth >= 0 && depth < count ? _modalScreens[count - 1 - depth].Get() : nullptr;
}

void GUIRoot::RefreshStandardButtons() {
    if (!ButtonBack) return;
    const GUIScreen* screen = GUIScreen::CurrentActiveScreen();
    const IGUIModalScreen* box = ModalScreen();
    // An open box makes the button usable even if the screen behind it has no back.
    ButtonBack->SetInteractable(box || (screen && screen->ShowBackButton));
    // The box decides whether the button is seen. Without a box it is hidden only for a screen
    // with its own back button, and with no screen at all it is visible but can't be pressed.
    ButtonBack->Host().SetActive(box ? box->HearsBack() : !screen || !screen->OwnBackButton);
}

// ---- screens

void GUIRoot::ChangeScreen(GUIScreen* newScreen) {
    if (ErrorMessage) ErrorMessage->HideNow();
    RefreshStandardButtons();
    if (InfoBarCampaign::Instance) {
        if (newScreen && newScreen->ShowResourcesBar())
            InfoBarCampaign::Instance->Show();
        else
            InfoBarCampaign::Instance->Hide();
    }
    // A screen without music leaves the current piece playing.
    if (const auto music = newScreen ? newScreen->GetMusic() : std::nullopt;
        music && MusicManager::Instance) {
        if (newScreen->MusicCrossfade)
            MusicManager::Instance->CrossFade(*music, MusicFade);
        else
            MusicManager::Instance->FadeAndPlay(*music, MusicFade);
    }
    _visibleScreens.clear();
    // Stops at the screen that has no parent, so the list stays empty if that is the new screen
    // itself.
    for (GUIScreen* screen = newScreen; screen && screen->ParentScreen; screen = screen->ParentScreen.Get())
        _visibleScreens.emplace_back(screen);
    OnScreenChanged.Raise(newScreen);
}

void GUIRoot::FadeSceneToBlack(GUIScreen* newScreen, GUIScreen* oldScreen, std::function<void()> callback) {
    const Vane::SceneManager* wanted = newScreen ? newScreen->RealSceneManager() : nullptr;
    // With no section wanted, or the wanted one already current, the callback runs before this
    // method returns.
    if (!wanted || CurrentSceneManager == wanted) {
        // Fades in again, in case another screen has just begun to change the section.
        if (_goingBlack && SceneFader) SceneFader->Fade(0, SectionFade, 0, true);
        _goingBlack = false;
        callback();
        return;
    }
    // If a switch is already on its way to black, the screen left first is kept, because its
    // section is the one still showing.
    if (!_goingBlack) _leftScreen = oldScreen;
    const auto done = [this, next = engine::Ref<GUIScreen>(newScreen), callback = std::move(callback)] {
        SceneFadeToBlackDone(next.Get(), _leftScreen.Get(), callback);
    };
    // Set before the fade starts, because `done` clears it and runs at once in the branch without
    // a fader or section.
    _goingBlack = true;
    if (CurrentSceneManager && SceneFader) {
        SceneFader->Fade(0, SectionFade, 1, true, done);
    } else {
        SetSceneToBlack();
        done();
    }
}

void GUIRoot::SceneFadeToBlackDone(GUIScreen* newScreen, GUIScreen* oldScreen,
                                   const std::function<void()>& callback) {
    // Cleared before the notices and the callback, so that a switch begun by one of them counts as
    // a new one.
    _goingBlack = false;
    if (CurrentSceneManager) CurrentSceneManager->Hide();
    if (oldScreen) engine::Guard("leaving a section", [&] { oldScreen->OnSceneHide(); });
    // If the new screen was destroyed during the fade, no section is shown, but the scene still
    // fades in and the callback still runs.
    if (newScreen) {
        engine::Guard("entering a section", [&] { newScreen->OnSceneShow(); });
        // Asked after OnSceneShow, so that a section chosen there counts.
        if (Vane::SceneManager* section = newScreen->RealSceneManager()) {
            CurrentSceneManager = section;
            section->Show();
        }
    }
    if (SceneFader) SceneFader->Fade(0, SectionFade, 0, false);
    callback();
}

void GUIRoot::SetSceneToBlack() {
    if (SceneFader) SceneFader->SetOpacity(1);
}

void GUIRoot::FadeCurrentScreen(std::function<void()> callback, float duration) {
    if (TotalFader) TotalFader->Fade(0, duration, 1, true, std::move(callback));
}

void GUIRoot::UnFadeCurrentScreen(std::function<void()> callback) {
    if (TotalFader) TotalFader->Fade(0, 1, 0, true, std::move(callback));
}

// Empties both animation panels into the static one, and puts each child that has a rect at its
// anchors.
void GUIRoot::SwitchToChildDone() {
    for (const auto& panel : {AnimationPanelNew, AnimationPanelOld}) {
        if (!panel || !AnimationPanelStatic) continue;
        for (engine::Object* child : panel->Children()) {
            child->SetParent(AnimationPanelStatic.Get());
            if (child->Rect()) child->Rect()->SetAnchoredPosition({0, 0});
        }
    }
}

// ---- the rest

void GUIRoot::ChangeUIResolution() { ResolutionBase::ReScaleBelow(Host()); }

void GUIRoot::ShowConnectionError(const std::string& text) {
    if (!ConnectionErrorContainer) return;
    // A text equal to the last one waiting is dropped, so A, A gives one banner, while A, B, A
    // gives three.
    if (_errors.empty() || _errors.back() != text) _errors.push_back(text);
    ShowNextError();
}

void GUIRoot::ShowNextError() {
    if (_errors.empty()) return;
    const double now = engine::Clock::UnscaledTime();
    const bool isOther = ConnectionErrorLabel && ConnectionErrorLabel->Text() != _errors.front();
    // A different text waits: after a banner at 10.0 it appears at 12.0 or later. The same text
    // restarts the banner at once, and so does any text if there is no label to compare.
    if (ConnectionErrorContainer->IsActive() && isOther && now < _errorShown + SecondsToReadError) return;
    // Switched off and on again, so that its entrance animation plays.
    ConnectionErrorContainer->SetActive(false);
    if (ConnectionErrorLabel) ConnectionErrorLabel->SetText(_errors.front());
    ConnectionErrorContainer->SetActive(true);
    _errors.pop_front();
    _errorShown = now;
}

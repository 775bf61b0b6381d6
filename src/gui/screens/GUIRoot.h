#pragma once
#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "engine/core/Object.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Control.h"
#include "engine/ui/Label.h"
#include "gui/elements/GUIElement.h"
#include "gui/elements/IGUIModalScreen.h"
#include "gui/elements/UIFader.h"
#include "gui/elements/WidgetRoot.h"
#include "gui/screens/PressTracker.h"
#include "gui/screens/SceneManager.h"

#include <deque>
#include <functional>
#include <string>
#include <vector>

class GUIScreen;
class InGameMessage;

// The top of the main canvas: wakes the widgets, keeps the stack of open boxes, hands the back button and
// presses on to the box or screen in front, switches the 3D section behind the screens, and owns what all
// screens share.
class GUIRoot : public engine::Component, public WidgetRoot {
  public:
    static engine::Ref<GUIRoot> Instance;
    static engine::Ref<Vane::SceneManager> CurrentSceneManager;

    engine::Event<> OnTimerEachSecond{};  // real seconds; after a long frame one tick, not several
    engine::Event<GUIScreen*> OnScreenChanged{};

    // ---- set in the scene ----
    float ClickCutoffTimer = 1.1f;     // seconds; a longer press is a long tap
    float ClickCutoffDistance = 2500;  // square pixels; a finger that moves farther does not tap
    engine::Ref<engine::Object> SceneManagerContainer{};
    engine::Ref<Vane::SceneManager> DefaultSceneManager{};
    engine::Ref<engine::Object> AnimationPanelNew{}, AnimationPanelOld{}, AnimationPanelStatic{};
    engine::Ref<UIFader> SceneFader{};  // black, between the 3D scene and the screens
    engine::Ref<engine::Button> ButtonBack{};
    engine::Ref<InGameMessage> ErrorMessage{};
    engine::Ref<UIFader> ResourcePanel{};
    engine::Ref<UIFader> TotalFader{};
    engine::Ref<engine::Object> InputBlocker{};
    engine::Ref<engine::Object> ConnectionErrorContainer{};
    engine::Ref<engine::Label> ConnectionErrorLabel{};

    engine::Ref<engine::Canvas> Canvas{};

    void RegisterGUIElement(GUIElement& element) override;

    // ---- input ----
    void PointerDown();  // called when a finger touches the screen beside all widgets
    void ClickBack();
    void ClickBackKey();
    void InputEnabled(bool enabled);

    // ---- boxes ----
    void RegisterModalScreen(IGUIModalScreen& box) override;
    void DeregisterModalScreen(IGUIModalScreen& box) override;
    IGUIModalScreen* ModalScreen() { return GetActiveModalScreen(0); }
    IGUIModalScreen* GetActiveModalScreen(int depth);  // 0: the topmost one
    bool HasActiveModalScreens() { return ModalScreen() != nullptr; }

    // ---- screens ----
    void ChangeScreen(GUIScreen* newScreen);
    void RefreshStandardButtons();
    // Shows the 3D section of the new screen, through black if it is another one, and then calls `callback`.
    // A switch that has not reached black yet is replaced by the next one, and its callback is dropped.
    void FadeSceneToBlack(GUIScreen* newScreen, GUIScreen* oldScreen, std::function<void()> callback);
    void SetSceneToBlack();
    void FadeCurrentScreen(std::function<void()> callback, float duration);
    void UnFadeCurrentScreen(std::function<void()> callback);
    void SwitchToChildDone();

    void ChangeUIResolution();
    // Shows a banner that disappears after its time. If others follow, it shows for 2 seconds at least.
    void ShowConnectionError(const std::string& text);

    void OnCreated() override;
    void OnDestroyed() override { WidgetRoot::Forget(*this); }
    void OnStarted() override;
    void OnFrame() override;

  private:
    void WakeWidgets();
    void WakeSections();
    void Tick();
    void ShowNextError();
    void TellNews();
    void SceneFadeToBlackDone(GUIScreen* newScreen, GUIScreen* oldScreen,
                              const std::function<void()>& callback);
    GUIScreen* ScreenForBack();  // null: a box has taken the back press, or back does nothing now

    std::vector<engine::Ref<GUIElement>> _guiElements{};
    std::vector<engine::Ref<IGUIModalScreen>> _modalScreens{};
    // The current screen and the screens above it in the tree, without the root screen.
    std::vector<engine::Ref<GUIScreen>> _visibleScreens{};
    PressTracker _press{};
    int64_t _nextUpdate = 1;
    std::deque<std::string> _errors{};  // texts of banners that are still to be shown
    double _errorShown = 0;             // when the last banner appeared, in unscaled seconds
    bool _goingBlack = false;
    // The screen whose 3D section still shows while the scene goes black.
    engine::Ref<GUIScreen> _leftScreen{};
};

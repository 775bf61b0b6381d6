#pragma once
#include "engine/animation/Animator.h"
#include "engine/core/Event.h"
#include "engine/ui/Control.h"
#include "foundation/sound/MusicManager.h"
#include "gui/elements/GUIElement.h"
#include "gui/screens/SceneManager.h"

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

// The base of every screen. Screens form the tree of their objects, and one of them is current: the deepest
// default child of the one that was shown last. There is no history: back leads to the parent, or to BackTo
// if that is set. With BackClickToParent, the parent's ClickBack decides instead.
//
// A show calls OnTimerEachSecond, OnShowPre and OnShowScreen at once, and OnShow when the section behind the
// screen is there, up to a quarter of a second later. OnHide comes when the hide animation has ended, often
// after the next screen's OnShow.
class GUIScreen : public GUIElement {
  public:
    static GUIScreen* CurrentActiveScreen();  // null before the first show
    static void SetCurrentActiveScreen(GUIScreen* screen);

    engine::Event<> OnShowScreen{};
    engine::Event<bool> OnHideScreen{};  // argument: whether the screen was visible

    // ---- set in the scene ----
    engine::Ref<engine::Object> ScreenContent{};
    bool ShowBackButton = false;  // the back button and the back key work on this screen
    bool OwnBackButton = false;   // the screen has a back button in place of the shared one
    bool ShowResources = false;   // shows the currency bar
    bool BackClickToParent = false;
    engine::Ref<GUIScreen> DefaultChildScreen{};
    engine::Ref<engine::Button> TabButtonToScreen{};  // can't be pressed while the screen shows
    std::string ScreenName{};
    std::shared_ptr<engine::Sound> Music{};  // null: the parent's music
    float MusicVolume = 1;
    bool MusicCrossfade = true;                      // false: the old music fades out first
    engine::Ref<Vane::SceneManager> SceneManager{};  // also for child screens without one of their own
    engine::Ref<engine::Object> BackScreen{};        // a backdrop, shown and hidden with the content
    bool HandleMouseInput = false;                   // the screen gets taps and holds beside all widgets

    // ---- state ----
    engine::Ref<Vane::SceneManager> OverrideSceneManager{};  // replaces SceneManager, for this screen only
    engine::Ref<engine::Object> DisplayedChild{};
    engine::Ref<GUIScreen> ParentScreen{};
    engine::Ref<GUIScreen> BackTo{};  // where back leads in place of the parent, until this screen hides
    bool IsVisible() const override;
    bool IsActive() const;
    bool InTransition() const { return _inTransition; }
    Vane::SceneManager* RealSceneManager() const;
    bool IsBelow(const GUIScreen& other) const;  // false for the screen itself

    // ---- showing and hiding ----
    virtual void Show() { Show(false); }
    void ShowFromClickBack() { Show(true); }
    void Show(bool fromClickBack);
    // Shows this screen. Until it hides, back leads to the screen that is current now, or to the topmost
    // screen above that one which hides with it. If a GUIElementHidden is open there, back leads to the
    // parent.
    void ShowFromHere();
    void ShowWhenFree();  // shows now, or when this screen's transition has ended
    void ShowNoAnimation();
    void Hide() override;  // if this screen is visible, goes back: BackTo or the parent shows again
    virtual void ClickBack();
    virtual void ClickBackKey() { ClickBack(); }
    bool ReadyForClickBack();
    void EnableContent(bool enabled);
    void RegisterChildScreen(GUIScreen& child);
    void AnimateShowSlideSound();

    // ---- what screens override ----
    virtual std::optional<::Music> GetMusic() const;  // none: the music goes on
    virtual bool ShowResourcesBar() const { return ShowResources; }
    virtual GUIScreen* CurrentDefaultChildScreen() { return DefaultChildScreen.Get(); }
    virtual void OnAwake() {}
    virtual void OnStart() {}
    virtual void OnShowPre() {}
    virtual void OnShow(bool /*wasVisible*/) {}
    virtual void OnHidePre() {}
    using GUIElement::OnHide;
    virtual void OnHide(bool /*wasVisible*/) {}
    virtual void OnAnimateShowDone() {}
    virtual void OnChildShow(GUIScreen& /*child*/) {}
    virtual void OnChildAnimateShow() {}
    virtual void OnSceneShow() {}
    virtual void OnSceneHide() {}
    virtual void OnClickBack() {}
    // Called at a show, and each second while this screen or one below it is current. For the root screen, it
    // is called only at a show.
    virtual void OnTimerEachSecond() {}
    virtual void AllModalClosed() {}  // also called when a box is hidden that was not open

    virtual void DoClick() {}
    // A number for what a tap at this place would do. It changes when the tap would do something else.
    virtual size_t MeaningOfClick(glm::vec2 /*at*/) const { return 0; }
    // True if a tap can do no more than go on, for example to the next line of a talk. Such a tap counts
    // sooner after the screen has changed, see Glance.h.
    virtual bool ClickOnlyLeadsOn() const { return false; }
    // After `total` seconds the tap is long; `time` of them have passed. -1: the press has ended, or the
    // screen has declined the long tap.
    virtual void LongClickProgress(bool /*initial*/, float /*time*/, float /*total*/) {}
    virtual bool DoLongClick() { return false; }  // true: the screen has used the long tap
    virtual void DoHoldDown() {}
    virtual void StopHoldDown() {}
    virtual void DoPointerMove() {}

    void DoAwake() override;
    void DoStart() override { OnStart(); }
    void HideAnimationDone();

  private:
    void BeginShow();
    void StartShowAnimation(bool fromClickBack);
    void FinishShow(bool fromClickBack, bool wasVisible);
    engine::Routine ShowAfterTransition();
    void BeginHide();
    void StartHideAnimation(bool fromClickBack);
    void EndHide(bool wasVisible);
    void CallBackHide();
    bool MayLeaveByBack();
    void HideBesideCurrent(const GUIScreen* left);
    void TellHidden(bool wasVisible);

    static engine::Ref<GUIScreen> _current;
    static engine::Ref<GUIScreen> _waitingForSection;

    bool _inTransition = false;
    bool _hideAnimationRuns = false;
    engine::Ref<engine::Animator> _animator{};
    engine::RoutineHandle _waitsToShow{};
    std::vector<engine::Ref<GUIScreen>> _childScreens{};
};

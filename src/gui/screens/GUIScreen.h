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
// default child of the one that was shown last. There is no history: the tree decides where back leads.
//
// A show calls OnTimerEachSecond, OnShowPre and OnShowScreen at once, and OnShow when the section behind the
// screen is there, up to a quarter of a second later. OnHide comes when the hide animation has ended, often
// after the next screen's OnShow.
class GUIScreen : public GUIElement {
  public:
    static GUIScreen* CurrentActiveScreen();  // none before the first show
    static void SetCurrentActiveScreen(GUIScreen* screen);

    engine::Event<> OnShowScreen{};
    engine::Event<bool> OnHideScreen{};  // whether it was visible

    // ---- set in the scene ----
    engine::Ref<engine::Object> ScreenContent{};
    bool ShowBackButton = false;  // back works here, by the button and by the key
    bool OwnBackButton = false;   // in the place of the one that all screens share
    bool ShowResources = false;   // with the currency bar
    bool BackClickToParent = false;
    engine::Ref<GUIScreen> DefaultChildScreen{};
    engine::Ref<engine::Button> TabButtonToScreen{};  // can't be pressed while the screen shows
    std::string ScreenName{};
    std::shared_ptr<engine::Sound> Music{};  // none: the parent's
    float MusicVolume = 1;
    bool MusicCrossfade = true;                      // else the old one fades out first
    engine::Ref<Vane::SceneManager> SceneManager{};  // of its children too, unless they have their own
    engine::Ref<engine::Object> BackScreen{};        // a backdrop, switched with the content
    bool HandleMouseInput = false;                   // gets taps and holds that meet no widget

    // ---- state ----
    engine::Ref<Vane::SceneManager> OverrideSceneManager{};  // goes before SceneManager, for this screen only
    engine::Ref<engine::Object> DisplayedChild{};
    engine::Ref<GUIScreen> ParentScreen{};
    engine::Ref<GUIScreen> BackTo{};  // where back leads to until it hides, in place of its parent
    bool IsVisible() const override;
    bool IsActive() const;
    bool InTransition() const { return _inTransition; }
    Vane::SceneManager* RealSceneManager() const;
    bool IsBelow(const GUIScreen& other) const;  // not below itself

    // ---- what others call ----
    virtual void Show() { Show(false); }
    void ShowFromClickBack() { Show(true); }
    void Show(bool fromClickBack);
    void ShowFromHere();  // until it hides, back leads to where the player is now
    void ShowWhenFree();  // after the transition under way, during which Show does nothing
    void ShowNoAnimation();
    void Hide() override;  // the back way: its parent shows again
    virtual void ClickBack();
    virtual void ClickBackKey() { ClickBack(); }
    bool ReadyForClickBack();
    void EnableContent(bool enabled);
    void RegisterChildScreen(GUIScreen& child);
    void AnimateShowSlideSound();

    // ---- what screens override ----
    virtual std::optional<::Music> GetMusic() const;  // none: the music doesn't change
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
    virtual void OnTimerEachSecond() {}  // while it is current, or a parent of the current one
    virtual void AllModalClosed() {}     // also comes when a box was hidden that was not open

    virtual void DoClick() {}
    // A number for what a tap there would do. It changes when the tap would do something else.
    virtual size_t MeaningOfClick(glm::vec2 /*at*/) const { return 0; }
    virtual bool ClickOnlyLeadsOn() const { return false; }  // a tap that only continues counts at once
    virtual void LongClickProgress(bool /*initial*/, float /*time*/, float /*total*/) {}  // -1: it has ended
    virtual bool DoLongClick() { return false; }  // true: it was meant for the screen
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

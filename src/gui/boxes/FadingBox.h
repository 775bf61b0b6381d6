#pragma once
#include "engine/core/OneOnly.h"
#include "engine/core/Routine.h"
#include "gui/elements/GUIElement.h"
#include "gui/elements/IGUIModalScreen.h"

#include <deque>
#include <functional>
#include <string>

class UIFader;

// The base of the boxes over all screens. They are hidden until they are shown, and fade in and out. A box
// that fades out must ignore taps itself: see IsLeaving. The back button goes to a box as long as it is open.
class FadingBox : public GUIElement, public IGUIModalScreen {
  public:
    void OnSubmit() override {}
    // For a question that comes by itself, such as with a late reply. Calls `show` now if the box is closed.
    // Otherwise `show` waits until the box has closed. Questions that have waited longer come first, and so
    // does a question that the player's answer opens at once.
    void WhenFree(std::string question, std::function<void()> show);

  protected:
    bool IsOpen() const { return Host().IsActive() && !_leaving; }
    bool IsWaiting(const std::string& question) const;
    void ForgetWaiting(const std::function<bool(const std::string& question)>& isMeant);
    template <class T>
    void Wake(T& box) {
        if (!engine::BecomeInstance(box)) return;
        TakeFader();
        Host().SetActive(false);
    }
    void FadeIn(bool interrupt = false);
    void FadeOut(float seconds = 0.1F);
    bool IsLeaving() const { return _leaving; }
    // Hold(true) keeps the box open while the player's text, or his claim to a reward, is being sent. After
    // 30 seconds the player may leave all the same, as sending may take any time without a connection.
    // Hold(false) ends the hold.
    void Hold(bool isHeld);
    bool IsHeld() const { return _hold.IsRunning(); }
    // The player may leave, though his text or claim is still being sent.
    bool IsLetGo() const { return _isLetGo; }
    void HideAtOnce();

  private:
    struct Waiting {
        std::string Question{};
        std::function<void()> Show{};
    };
    void LetNextCome();
    void ShowNext();
    void TakeFader();
    engine::Routine LetGo();

    std::deque<Waiting> _waiting{};
    engine::Ref<UIFader> _fader{};
    bool _leaving = false, _isLetGo = false;
    engine::RoutineHandle _hold{};
};

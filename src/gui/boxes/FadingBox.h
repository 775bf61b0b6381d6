#pragma once
#include "engine/core/OneOnly.h"
#include "engine/core/Routine.h"
#include "gui/elements/GUIElement.h"
#include "gui/elements/IGUIModalScreen.h"

#include <deque>
#include <functional>
#include <string>

class UIFader;

// What the boxes over all screens have in common: hidden until they are shown, they fade in, take one answer,
// and are deaf while they fade out. Back belongs to them from the first to the last.
class FadingBox : public GUIElement, public IGUIModalScreen {
  public:
    void OnSubmit() override {}
    // Nobody taps below an open box, so what is shown there comes by itself, with a late answer: it waits
    // until the player has answered what is open, and what that answer opens.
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
    // Stays open while what the player has written or claimed is on its way. Without a line that may take any
    // time: after as long as a request lasts the player is let go.
    void Hold(bool isHeld);
    bool IsHeld() const { return _hold.IsRunning(); }
    bool IsLetGo() const { return _isLetGo; }  // until it is held again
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

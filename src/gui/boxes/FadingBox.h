#pragma once
#include "engine/core/OneOnly.h"
#include "gui/elements/GUIElement.h"
#include "gui/elements/IGUIModalScreen.h"

#include <optional>

class UIFader;

// What the boxes over all screens have in common: hidden until they are shown, they fade in, take one answer,
// and are deaf while they fade out. Back belongs to them from the first to the last.
class FadingBox : public GUIElement, public IGUIModalScreen {
  public:
    void OnSubmit() override {}

  protected:
    template <class T>
    void Wake(T& box) {
        if (!engine::BecomeInstance(box)) return;
        TakeFader();
        Host().SetActive(false);
    }
    void FadeIn(bool interrupt = false);
    void FadeOut(float seconds = 0.1F);
    bool IsLeaving() const { return _leaving; }
    // Stays open while what he has written is on its way; but nobody waits longer than a request lasts.
    void Hold(bool isHeld);
    bool IsHeld() const;
    void HideAtOnce();

  private:
    void TakeFader();
    engine::Ref<UIFader> _fader{};
    bool _leaving = false;
    std::optional<double> _heldSince{};  // unscaled seconds
};

#pragma once
#include "engine/core/Curve.h"
#include "engine/ui/Graphic.h"
#include "gui/elements/GUIElement.h"

#include <functional>

// Fades its widget in real time, also while the game is paused. At opacity 0 the object is switched off.
class UIFader : public GUIElement {
  public:
    using Callback = std::function<void()>;

    engine::Curve Curve =
        // Maps the part of the time that is left to the weight of the start opacity.
        engine::Curve::Line(0, 1);

    // Replaces a running fade and drops the old callback, but calls it now if `length` is 0. Without
    // `interrupt`, a running fade goes on if it leads to `endOpacity` too, or if `startOpacity` is the same
    // as `endOpacity`. The new callback is called at the end of the new fade, or at once if none begins.
    void Fade(float delay, float length, float startOpacity, float endOpacity, bool interrupt,
              Callback callback = {});
    void Fade(float delay, float length, float endOpacity, bool interrupt, Callback callback = {});
    // Sets the opacity now and ends a running fade, whose callback may still be called by a later Fade.
    void SetOpacity(float opacity);

    float Opacity() const { return _opacity; }
    bool IsFading() const { return _tweenRunning; }
    bool IsVisible() const { return Host().IsActive() && _opacity > 0; }

    void UpdateOpacity(float opacity);  // for animation clips: changes only the look
    void DoCallback();

    void DoAwake() override;
    void OnFrame() override;
    void OnDisabled() override;

  private:
    void Show(float opacity);
    void Start(float delay, float length, float from, float to, Callback callback);
    void End();

    engine::Ref<engine::CanvasGroup> _group{};
    engine::Ref<engine::Graphic> _image{};
    bool _tweenRunning = false;
    float _tweenDuration = 0;
    float _tweenTotalTimer = 0;  // seconds left, including the delay
    float _startOpacity = 0, _targetOpacity = 0;
    float _opacity = 1;
    Callback _callback{};
};

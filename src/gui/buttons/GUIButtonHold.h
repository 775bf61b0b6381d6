#pragma once
#include "engine/core/Component.h"
#include "engine/ui/Image.h"
#include "engine/ui/PointerEvents.h"

#include <functional>

// A button that confirms only when it is held long enough, and shows the progress. The progress drains when
// the button is released early.
class GUIButtonHold : public engine::Component, public engine::HearsPress {
  public:
    float PressDuration = 1;  // seconds
    engine::Ref<engine::Image> ProgressImage{};

    // `callback` is called once, when the button has been held long enough.
    void Init(std::function<void()> callback);
    void Clear();

    void OnFrame() override;
    void OnDisabled() override { _pressing = false; }
    void OnPointerDown(const engine::PointerEvent&) override;
    void OnPointerUp(const engine::PointerEvent&) override { _pressing = false; }

  private:
    void Reset(bool shown);
    void ShowProgress();

    bool _pressing = false;
    float _timer = 0;
    std::function<void()> _callback{};
};

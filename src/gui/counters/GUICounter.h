#pragma once
#include "engine/core/Curve.h"
#include "gui/elements/GUIElement.h"

#include <functional>

namespace engine {
class Label;
}

// A number on the screen that counts up or down to its new value.
class GUICounter : public GUIElement {
  public:
    engine::Ref<engine::Label> Label{};
    float TimerDuration = 1;
    // weight of the old number, by the part of the time that is left
    engine::Curve TimerCurve = engine::Curve::Line(0, 1);
    std::function<void()> FinishCallback{};

    void SetValue(int value);  // shows the value without counting
    // Returns the change. A count that is under way goes on from the number that it shows. The first value of
    // a counter is shown without counting, and the change is 0.
    int UpdateValue(int value, float delay);
    int Value() const { return _value; }  // during a count the value at its end

    void DoAwake() override;
    void OnFrame() override;
    void OnDisabled() override;

  private:
    void Show(int value);

    float _delayDuration = 0, _timerDuration = 0;
    int _value = 0, _valueOriginal = 0, _shown = 0;
    bool _initialized = false;
};

#pragma once
#include "engine/core/Curve.h"
#include "gui/elements/GUIElement.h"

#include <functional>

namespace engine {
class Label;
}

// A number that counts to its new value.
class GUICounter : public GUIElement {
  public:
    engine::Ref<engine::Label> Label{};
    float TimerDuration = 1;
    engine::Curve TimerCurve = engine::Curve::Line(0, 1);  // over the time that is left
    std::function<void()> FinishCallback{};

    void SetValue(int value);  // at once
    // Returns the change. A count that is under way goes on from the number that it shows.
    int UpdateValue(int value, float delay);
    int Value() const { return _value; }  // the target of a count

    void DoAwake() override;
    void OnFrame() override;
    void OnDisabled() override;

  private:
    void Show(int value);

    float _delayDuration = 0, _timerDuration = 0;
    int _value = 0, _valueOriginal = 0, _shown = 0;
    bool _initialized = false;
};

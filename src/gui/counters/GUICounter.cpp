/*
 * Shows a whole number and moves it to a new value over time. UpdateValue sets the end and the
 * timers; OnFrame waits out the delay, then blends the old number into the new one and calls
 * FinishCallback at the end. SetValue drops a running count.
 */
#include "gui/counters/GUICounter.h"

#include "engine/authored/Registry.h"
#include "engine/core/Clock.h"
#include "engine/ui/Label.h"
#include "foundation/text/Util.h"

#include <glm/common.hpp>

AUTHORED(GUICounter, GUIElement, Label, TimerDuration, TimerCurve);

void GUICounter::DoAwake() {
    // A value may be set before the awake, and must not be wiped then.
    if (!_initialized) Label->SetText("");
}

void GUICounter::Show(int value) {
    _shown = value;
    Label->SetText(Util::ToGUI(value));
}

void GUICounter::SetValue(int value) {
    _value = _valueOriginal = value;
    _delayDuration = _timerDuration = 0;
    _initialized = true;
    Show(value);
}

int GUICounter::UpdateValue(int value, float delay) {
    if (!_initialized) SetValue(value);
    if (value == _value) return 0;
    _valueOriginal = _shown;
    _delayDuration = delay;
    _timerDuration = TimerDuration;
    // Stores the new end and returns its distance from the previous end, not from the number
    // shown: from 10 to 25 it is 15.
    return value - std::exchange(_value, value);
}

void GUICounter::OnFrame() {
    if (_delayDuration > 0) {
        _delayDuration -= engine::Clock::Delta();
        return;
    }
    if (_timerDuration <= 0) return;
    _timerDuration -= engine::Clock::Delta();
    const double left = glm::clamp(TimerCurve.At(std::max(_timerDuration, 0.0F) / TimerDuration), 0.0F, 1.0F);
    // Counting from 100 to 200 with a weight of 0.25 shows 200 + (100 - 200) * 0.25 = 175. The
    // difference is taken in double, so it can't overflow an int.
    Show(static_cast<int>(_value + (static_cast<double>(_valueOriginal) - _value) * left));
    if (_timerDuration > 0) return;
    _valueOriginal = _value;
    if (const auto finish = FinishCallback) finish();  // a copy: the callback may set another one
}

// A count that is cut off, even during its delay, jumps to its end without calling FinishCallback.
void GUICounter::OnDisabled() {
    // `Label` is null if it was destroyed first, at the end of a scene.
    if (_timerDuration > 0 && Label) SetValue(_value);
}

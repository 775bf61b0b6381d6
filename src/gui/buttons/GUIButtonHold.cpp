/*
 * Turns a long enough press into one call of a callback. The pointer events only start or stop the
 * press, while OnFrame counts the time, updates the fill and fires. Init arms the button and
 * switches it on; after firing it has no callback until the next Init.
 */
#include "gui/buttons/GUIButtonHold.h"

#include "engine/authored/Registry.h"
#include "engine/core/Clock.h"

#include <algorithm>
#include <utility>

AUTHORED(GUIButtonHold, Component, PressDuration, ProgressImage);

namespace {

// The fill drains at three times the speed of filling: 0.6 s of holding is gone in 0.2 s.
constexpr float DrainSpeed = 3;

}  // namespace

void GUIButtonHold::Init(std::function<void()> callback) {
    _callback = std::move(callback);
    Reset(true);
}

void GUIButtonHold::Clear() { Reset(false); }

void GUIButtonHold::Reset(bool shown) {
    _pressing = false;
    _timer = 0;
    if (ProgressImage) ProgressImage->Host().SetActive(shown);
    ShowProgress();
    SetOn(shown);
}

void GUIButtonHold::ShowProgress() {
    // A duration of 0 would divide by zero, so it shows an empty image instead.
    if (ProgressImage) ProgressImage->SetFillAmount(PressDuration > 0 ? _timer / PressDuration : 0);
}

void GUIButtonHold::OnPointerDown(const engine::PointerEvent&) {
    _pressing = true;
    _timer = 0;
}

void GUIButtonHold::OnFrame() {
    const float delta = engine::Clock::UnscaledDelta();
    std::function<void()> done;
    if (_pressing && _callback) {
        _timer += delta;
        if (_timer > PressDuration) {
            _pressing = false;
            engine::Pointer::DropClick();  // the finger's release must not tap a box that `done` shows
            // The callback is moved out before it runs, so it can't fire twice, and it may call
            // Init to arm the button again.
            done = std::exchange(_callback, nullptr);
        }
    } else if (_timer > 0) {
        _timer = std::max(_timer - DrainSpeed * delta, 0.f);
    }
    ShowProgress();
    // Called last, so that nothing here overwrites what the callback sets up.
    if (done) done();
}

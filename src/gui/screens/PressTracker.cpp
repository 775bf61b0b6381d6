#include "gui/screens/PressTracker.h"

#include "engine/core/Clock.h"
#include "engine/input/Input.h"
#include "engine/ui/PointerEvents.h"
#include "gui/screens/GUIScreen.h"

namespace {

constexpr float ProgressDelay = 0.2f;  // seconds before a press looks like a long tap

GUIScreen* Listening() {
    GUIScreen* screen = GUIScreen::CurrentActiveScreen();
    return screen && screen->HandleMouseInput ? screen : nullptr;
}

float SquaredDistance(glm::vec2 a, glm::vec2 b) {
    const glm::vec2 way = a - b;
    return way.x * way.x + way.y * way.y;
}

}  // namespace

void PressTracker::Begin() {
    if (!Listening()) return;
    _isMouseDown = true;
    _clickPossible = engine::Pointer::MayClick();
    _longClickStarted = _longClickDeclined = false;
    _mouseDownTime = 0;
    _mouseDownStartPos = engine::Input::Pointer();
}

PressTracker::Finger PressTracker::Look() {
    if (engine::Input::TouchCount() == 0) return Finger::Lost;
    const engine::TouchPhase phase = engine::Input::FirstTouch().Phase;
    return phase == engine::TouchPhase::Ended       ? Finger::Released
           : phase == engine::TouchPhase::Cancelled ? Finger::Lost
                                                    : Finger::Down;
}

void PressTracker::End(GUIScreen& screen) {
    _isMouseDown = _clickPossible = false;
    screen.LongClickProgress(false, -1, -1);
}

void PressTracker::Step(const Limits& limits) {
    if (!_isMouseDown) return;
    GUIScreen* screen = Listening();
    if (!screen) {
        _isMouseDown = false;
        if (GUIScreen* current = GUIScreen::CurrentActiveScreen()) current->LongClickProgress(false, -1, -1);
        return;
    }
    const Finger finger = Look();
    if (finger == Finger::Lost) {
        End(*screen);
        screen->StopHoldDown();
        return;
    }
    if (_clickPossible) {
        if (StepPossibleClick(*screen, limits, finger)) return;
    } else if (finger == Finger::Released) {
        End(*screen);
        screen->StopHoldDown();
        engine::Selection::Set(nullptr);
        return;
    }
    _mouseDownTime += engine::Clock::UnscaledDelta();
    screen->DoHoldDown();
}

bool PressTracker::StepPossibleClick(GUIScreen& screen, const Limits& limits, Finger finger) {
    if (SquaredDistance(engine::Input::Pointer(), _mouseDownStartPos) >= limits.Distance) {
        _clickPossible = false;
        return false;
    }
    const bool isFree = !engine::Selection::Current();
    if (finger == Finger::Released) {
        End(screen);
        if (isFree) screen.DoClick();
        screen.StopHoldDown();
        engine::Selection::Set(nullptr);
        return true;
    }
    if (_longClickDeclined) return false;
    if (_mouseDownTime > limits.Time) {
        _longClickDeclined = !isFree || !screen.DoLongClick();
        if (_longClickDeclined) {
            screen.LongClickProgress(false, -1, -1);
        } else {
            End(screen);
            screen.StopHoldDown();
        }
        return true;
    }
    if (_mouseDownTime > ProgressDelay) {
        screen.LongClickProgress(!_longClickStarted, _mouseDownTime - ProgressDelay,
                                 limits.Time - ProgressDelay);
        _longClickStarted = true;
    }
    return false;
}

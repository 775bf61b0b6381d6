/*
 * Follows one press from Begin to End, with Step looking at the first touch once a frame. A press
 * starts as a possible click: a release makes it a tap, too much movement leaves only a hold, and
 * enough time offers a long tap to the screen. Frames that settle none of this add to the time and
 * report a hold.
 */
#include "gui/screens/PressTracker.h"

#include "engine/core/Clock.h"
#include "engine/input/Input.h"
#include "engine/ui/PointerEvents.h"
#include "gui/screens/GUIScreen.h"

#include <utility>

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
    GUIScreen* screen = Listening();
    if (!screen) return;
    _screen = *screen;
    _clickPossible = true;
    _hasSeen = engine::Pointer::MayClick();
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

void PressTracker::End(bool isTap) {
    // The member is cleared before the callbacks run, so a press that begins during one of them is
    // not wiped out here.
    const engine::Ref<GUIScreen> screen = std::exchange(_screen, nullptr);
    if (screen) screen->LongClickProgress(false, -1, -1);
    if (screen && isTap) screen->DoClick();
    if (screen) screen->StopHoldDown();
}

void PressTracker::Step(const Limits& limits) {
    if (!_screen) return;
    const Finger finger = Look();
    // The press also ends, without a tap, when another screen has become current or this one has
    // stopped handling input.
    if (!(_screen == Listening()) || finger == Finger::Lost) return End();
    GUIScreen& screen = *_screen;
    if (_clickPossible) {
        if (StepPossibleClick(screen, limits, finger)) return;
    } else if (finger == Finger::Released) {
        End();
        engine::Selection::Set(nullptr);
        return;
    }
    _mouseDownTime += engine::Clock::UnscaledDelta();
    screen.DoHoldDown();
}

bool PressTracker::StepPossibleClick(GUIScreen& screen, const Limits& limits, Finger finger) {
    // Both sides are squared: a limit of 100 allows less than 10 pixels. Once the finger has gone
    // too far, coming back does not make a tap possible again.
    if (SquaredDistance(engine::Input::Pointer(), _mouseDownStartPos) >= limits.Distance) {
        _clickPossible = false;
        return false;
    }
    if (finger == Finger::Released) {
        // The selection is read before End runs DoClick, and cleared only afterwards. A tap is
        // dropped if something is selected or the player has not had time to see the screen.
        End(_hasSeen && !engine::Selection::Current());
        engine::Selection::Set(nullptr);
        return true;
    }
    if (_longClickDeclined) return false;
    if (_mouseDownTime > limits.Time) {
        // While it is too soon, the press goes on as a hold and the long tap is tried again in the
        // next frame.
        if (!_hasSeen && engine::Pointer::IsTooSoon(_mouseDownStartPos)) return false;
        // Clears an older selection once, since it would make the next line decline the long tap.
        if (!std::exchange(_hasSeen, true)) engine::Selection::Set(nullptr);
        // With a selection the screen is not even asked. After a decline a click is still
        // possible, so a later release can count as a tap.
        _longClickDeclined = engine::Selection::Current() || !screen.DoLongClick();
        if (_longClickDeclined)
            screen.LongClickProgress(false, -1, -1);
        else
            End();
        return true;
    }
    if (_mouseDownTime > ProgressDelay) {
        // Both times leave out the delay: with a limit of 0.7 and 0.45 seconds passed, the screen
        // gets 0.25 of 0.5.
        screen.LongClickProgress(!_longClickStarted, _mouseDownTime - ProgressDelay,
                                 limits.Time - ProgressDelay);
        _longClickStarted = true;
    }
    return false;
}

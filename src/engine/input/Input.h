#pragma once
#include "engine/data/EnumNames.h"

#include <glm/vec2.hpp>
#include <string>
#include <vector>

namespace engine {

enum class Key {
    None,
    Escape,
    Space,
    Enter,
    Backspace,
    Delete,
    Left,
    Right,
    Up,
    Down,
    Home,
    End,
    Tab,
    LeftControl,
    LeftShift,
    F9,
    A,
    C,
    G,
    R,
    V,
    X,
};
ENUM_NAMES(Key, None, Escape, Space, Enter, Backspace, Delete, Left, Right, Up, Down, Home, End, Tab,
           LeftControl, LeftShift, F9, A, C, G, R, V, X)

enum class TouchPhase { Began, Moved, Still, Ended, Cancelled };

struct Touch {
    glm::vec2 Position{0, 0};  // pixels from the bottom left
    TouchPhase Phase = TouchPhase::Still;
};

// A touch, key or text that the platform, a command of the Driver or a test reports.
struct InputEvent {
    enum class Kind { Press, Move, Release, Cancel, KeyDown, KeyUp, Text };
    Kind What = Kind::Move;
    glm::vec2 Position{0, 0};
    engine::Key Key = engine::Key::None;
    std::string Text{};
    bool Control = false;  // for keys and texts: whether Control was held; set by Input::Step
};

// Handles one finger; the mouse counts as a finger. In the frame of its release a touch still exists, with
// the phase Ended. Each frame takes one press or release at most, and later touches wait for the next frame,
// so that no tap is lost.
namespace Input {

void Feed(InputEvent event);
int TouchCount();
Touch FirstTouch();   // valid only while TouchCount is above 0
glm::vec2 Pointer();  // the place of the touch, or of the last one; after CountAt, the place where it counts
bool WentDown(Key key);  // true only in the frame in which the key goes down
bool IsHeld(Key key);
std::vector<InputEvent> TakeTyping();  // keys and texts of this frame, in order; a second call returns none
double Quiet();  // real seconds since the last input; a mouse move and a resting finger are input, too
// Cancels the touch and releases all keys, since their release may go to another window.
void CancelAll();

void Step();                    // called once at the start of each frame
void CountAt(glm::vec2 place);  // the touch counts as if it were here; until its end, it moves on from here
void Clear();

}  // namespace Input
}  // namespace engine

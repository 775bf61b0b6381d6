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

// An event from the platform, the driver or a test.
struct InputEvent {
    enum class Kind { Press, Move, Release, Cancel, KeyDown, KeyUp, Text };
    Kind What = Kind::Move;
    glm::vec2 Position{0, 0};
    engine::Key Key = engine::Key::None;
    std::string Text{};
    bool Control = false;  // of a key or text: whether Control was held; set by Input
};

// One finger; the mouse is one too. A touch still exists, as ended, in the frame of its release. A frame
// takes one press or release at most, and later events wait for the next frame, so that no tap is lost.
namespace Input {

void Feed(InputEvent event);
int TouchCount();
Touch FirstTouch();      // only with a TouchCount above 0
glm::vec2 Pointer();     // where the finger is, or was last
bool WentDown(Key key);  // true only in the frame in which the key goes down
bool IsHeld(Key key);
std::vector<InputEvent> TakeTyping();  // this frame's keys and texts, in order; only the first call gets them
double Quiet();                        // real seconds since the last touch or key
// For a suspension: cancels the touch and lets go of all keys.
void CancelAll();

void Step();  // for the frame loop
void Clear();

}  // namespace Input
}  // namespace engine

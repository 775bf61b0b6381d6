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

// What the platform, the test driver or a test tells.
struct InputEvent {
    enum class Kind { Press, Move, Release, Cancel, KeyDown, KeyUp, Text };
    Kind What = Kind::Move;
    glm::vec2 Position{0, 0};
    engine::Key Key = engine::Key::None;
    std::string Text{};
    bool Control = false;  // of a key or text: whether Control was held; Input says so
};

// One finger; the mouse is one too. A touch still exists, as ended, in the frame of its release. In the
// frames of its press and its release it is where that happened, however much one frame has brought: what
// comes after waits for the next one, so that no tap is lost.
namespace Input {

void Feed(InputEvent event);
int TouchCount();
Touch FirstTouch();      // only with a TouchCount above 0
glm::vec2 Pointer();     // where it is, or was last
bool WentDown(Key key);  // in this frame; once, however long it is held
bool IsHeld(Key key);
std::vector<InputEvent> TakeTyping();  // this frame's keys and texts, in order, once: one field types them
double Quiet();                        // real seconds since a finger or a key was there
// A suspension takes the finger off: nothing that was held counts as held for the time away.
void CancelAll();

void Step();  // the frame loop's
void Clear();

}  // namespace Input
}  // namespace engine

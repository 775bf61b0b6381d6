#include "engine/input/Input.h"

#include "engine/core/Clock.h"

#include <algorithm>
#include <deque>
#include <set>
#include <utility>

namespace engine {
namespace {

struct InputState {
    std::deque<InputEvent> Waiting{};
    bool Touching = false;
    Touch First{};
    glm::vec2 Finger{0, 0};  // where it is
    glm::vec2 Ahead{0, 0};   // from there to the place where it counts
    std::set<Key> Held{}, Down{};
    std::vector<InputEvent> Typing{};
    double Heard = 0;  // Clock::UnscaledTime() of the last input
};
InputState state;

bool IsOver(TouchPhase phase) { return phase == TouchPhase::Ended || phase == TouchPhase::Cancelled; }

bool IsTouch(InputEvent::Kind what) {
    using enum InputEvent::Kind;
    return what == Press || what == Move || what == Release || what == Cancel;
}

}  // namespace

namespace Input {

void Feed(InputEvent event) { state.Waiting.push_back(std::move(event)); }

void Step() {
    state.Down.clear();
    state.Typing.clear();
    if (state.Touching && IsOver(state.First.Phase)) state.Touching = false;
    state.First.Phase = TouchPhase::Still;
    const auto type = [](InputEvent& event) {
        event.Control = state.Held.contains(Key::LeftControl);
        state.Typing.push_back(std::move(event));
    };
    if (state.Touching || !state.Waiting.empty()) state.Heard = Clock::UnscaledTime();
    bool told = false;  // a press or release was handled: later touches wait for the next frame
    while (!state.Waiting.empty()) {
        InputEvent& event = state.Waiting.front();
        if (IsTouch(event.What)) {
            if (told) break;
            told = event.What != InputEvent::Kind::Move;
        }
        switch (event.What) {
            case InputEvent::Kind::Press:
                state.Touching = true;
                state.Finger = event.Position;
                state.Ahead = {0, 0};
                state.First.Phase = TouchPhase::Began;
                break;
            case InputEvent::Kind::Move:
                if (!state.Touching) state.Ahead = {0, 0};
                if (state.Touching && event.Position != state.Finger) state.First.Phase = TouchPhase::Moved;
                state.Finger = event.Position;
                break;
            case InputEvent::Kind::Release:
            case InputEvent::Kind::Cancel:
                if (!state.Touching) break;
                if (event.What == InputEvent::Kind::Release) state.Finger = event.Position;
                state.First.Phase =
                    event.What == InputEvent::Kind::Release ? TouchPhase::Ended : TouchPhase::Cancelled;
                break;
            case InputEvent::Kind::KeyDown:
                // The system repeats a held key: text fields take each repeat, `Down` only the first.
                if (state.Held.insert(event.Key).second) state.Down.insert(event.Key);
                type(event);
                break;
            case InputEvent::Kind::KeyUp:
                state.Held.erase(event.Key);
                break;
            case InputEvent::Kind::Text:
                type(event);
                break;
        }
        state.Waiting.pop_front();
    }
    state.First.Position = Pointer();
}

void CountAt(glm::vec2 place) {
    state.Ahead = place - state.Finger;
    state.First.Position = place;
}

int TouchCount() { return state.Touching ? 1 : 0; }
Touch FirstTouch() { return state.First; }
glm::vec2 Pointer() { return state.Finger + state.Ahead; }
bool WentDown(Key key) { return state.Down.contains(key); }
bool IsHeld(Key key) { return state.Held.contains(key); }
std::vector<InputEvent> TakeTyping() { return std::exchange(state.Typing, {}); }
double Quiet() { return std::max(0.0, Clock::UnscaledTime() - state.Heard); }

void CancelAll() {
    state.Held.clear();
    state.Waiting.clear();
    if (state.Touching) Feed({.What = InputEvent::Kind::Cancel, .Position = state.Finger});
}

void Clear() { state = {}; }

}  // namespace Input
}  // namespace engine

#pragma once
#include <cstddef>
#include <glm/vec2.hpp>

namespace engine {

class Object;

// For widgets that stay while the effect of a tap on them changes: a card that the first tap selects and the
// second one buys, a box with its next question, a board. Every object from the topmost graphic under the
// finger upwards is asked.
struct MeansSomething {
    virtual ~MeansSomething() = default;
    // A number for the effect of a tap at this point. The number changes when the effect does.
    virtual size_t Meaning(glm::vec2 at) const = 0;
    virtual bool OnlyLeadsOn() const { return false; }  // see LeadsOn
};

// The time since which a component takes taps. It stays the same if the component is switched off and on
// within a frame.
class Presence {
  public:
    void Begin();
    void End();
    double Since() const { return _since; }

  private:
    double _since = -1, _left = -1;  // unscaled seconds
};

// Ignores taps on widgets that the player can't have seen yet. A new widget takes taps after 0.3 seconds.
// At the place of the last tap, however long ago that was, a widget that is new or has another effect takes
// taps after a second, unless it only leads on. Taps that come too early don't make the wait longer.
namespace Glance {

inline constexpr double Reaction = 0.3;  // seconds that a player takes to react to something new
// Seconds before a new widget takes taps at the place of the last tap.
inline constexpr double SecondThought = 1;

bool IsSamePlace(glm::vec2 at, glm::vec2 other);  // whether two taps are meant for the same thing
bool HasSeen(Object* hit, glm::vec2 at);
void Tap(glm::vec2 at);  // remembers a tap that counts
void Step();             // called once a frame: notes changes around the last tap
void Startle();          // starts the wait again for all widgets, as their effect has changed without a tap
void FollowDrag();  // called after a drag: forgets the last tap, as the player has watched the widgets move
void Forget();

}  // namespace Glance
}  // namespace engine

#pragma once
#include <cstddef>
#include <glm/vec2.hpp>

namespace engine {

class Object;

// For a screen that keeps its widgets and changes what they do: a card that a tap selects and the next one
// buys, a box with its next question, a board. Everything is asked that the finger lies on, from the topmost
// graphic upwards.
struct MeansSomething {
    virtual ~MeansSomething() = default;
    // What a tap there would do now, as a number: another one as soon as it would do something else.
    virtual size_t Meaning(glm::vec2 at) const = 0;
    virtual bool OnlyLeadsOn() const { return false; }  // see LeadsOn
};

// Since when somebody hears taps. Off and on again within a frame he has not been away.
class Presence {
  public:
    void Begin();
    void End();
    double Since() const { return _since; }

  private:
    double _since = -1, _left = -1;  // unscaled seconds
};

// A tap does what its player has seen. The wait is for his eye: it ends with time, whatever the finger does
// meanwhile. What has come hears nothing until it could be seen. Where he has just tapped he may still mean
// what lay there before, so what comes there, or does something else from then on, has to lie there for a
// second, unless it only leads on.
namespace Glance {

bool HasSeen(Object* hit, glm::vec2 at);
void Tap(glm::vec2 at);  // one that is heard
void Step();             // once a frame: notes what lies around the last one
void Startle();          // all that hears taps does something else, by itself
void FollowDrag();       // a player who moves things sees where they go
void Forget();

}  // namespace Glance
}  // namespace engine

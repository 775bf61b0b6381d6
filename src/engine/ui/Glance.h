#pragma once
#include <cstddef>
#include <glm/vec2.hpp>

namespace engine {

class Object;

// For whoever keeps his widgets and changes what they do: a card that a tap selects and the next one buys, a
// box with its next question, a board. Everything is asked that the finger lies on, from the topmost graphic
// upwards.
struct MeansSomething {
    virtual ~MeansSomething() = default;
    // What a tap there would do now, as a number: another one as soon as it would do something else.
    virtual size_t Meaning(glm::vec2 at) const = 0;
};

// Since when somebody hears taps. Off and on again within a frame he has not been away.
class Presence {
  public:
    void Begin();
    void End(const Object& host);
    double Since() const { return _since; }

  private:
    double _since = -1, _left = -1;  // unscaled seconds
};

// A tap does what its player has seen. What has just come, or does something else than before, hears nothing
// until it could be seen; under the finger it also waits until that has rested, and each further press begins
// the rest anew. Whatever stays as it was hears taps as fast as they come.
namespace Glance {

bool HasSeen(Object* hit, glm::vec2 at);
void Press(glm::vec2 at);  // notes what lies around the finger
void Release();
void Uncover(const Object& gone);  // what lay below it has come to light
void Startle();                    // all that hears taps does something else, by itself
void Forget();

}  // namespace Glance
}  // namespace engine

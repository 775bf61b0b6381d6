#pragma once
#include <glm/vec2.hpp>
#include <optional>

namespace engine {

// A sign that asks for a tap on something else. Players also tap the sign itself: such a press counts where
// the sign points. If the sign has only just appeared, the press was meant for what lies below it.
class Signpost {
  public:
    virtual ~Signpost() = default;
    // The place on the screen where the press counts. None if the finger is not on the sign, or if something
    // else lies on the sign there.
    virtual std::optional<glm::vec2> PlaceMeant(glm::vec2 finger) const = 0;
    // For a sign that asks to repeat the last tap: the place of the repeated tap.
    virtual std::optional<glm::vec2> PlaceToRepeat() const { return {}; }

  protected:
    void Stand();  // from now on presses on the sign count
    void Leave();
};

namespace Signposts {
void Follow();  // called when a finger comes down, before any widget hears of it
void Clear();
}  // namespace Signposts

}  // namespace engine

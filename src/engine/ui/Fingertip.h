#pragma once
#include <glm/vec2.hpp>

namespace engine {

class Control;
class Object;

// A fingertip is wider than many a button: what is smaller also hears the finger that comes down beside it.
// What lies under a finger comes first, of two neighbours the nearer one, and a control keeps the middle of
// itself from whatever lies on it.
namespace Fingertip {

float Width();  // pixels
Object* Meant(glm::vec2 point);

void Add(Control& control);  // one that can be pressed from now on
void Remove(Control& control);

}  // namespace Fingertip
}  // namespace engine

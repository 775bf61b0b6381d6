#pragma once
#include <glm/vec2.hpp>

namespace engine {

class Control;
class Object;

// Controls smaller than a fingertip also take taps beside them. The control under the finger comes first,
// then the nearest one. A small control that lies on a larger one leaves it the taps near its middle.
namespace Fingertip {

float Width();  // pixels
Object* Meant(glm::vec2 point);

void Add(Control& control);  // one that can be pressed from now on
void Remove(Control& control);

}  // namespace Fingertip
}  // namespace engine

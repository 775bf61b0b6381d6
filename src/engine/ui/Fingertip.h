#pragma once
#include <glm/vec2.hpp>

namespace engine {

class Control;
class Object;

// Controls smaller than a fingertip also take taps beside them. The control under the finger comes first,
// then the nearest one. Between a small control and a larger one on which it lies, the nearer middle decides.
namespace Fingertip {

float Width();  // pixels
Object* Meant(glm::vec2 point);

void Add(Control& control);  // called when a control is switched on
void Remove(Control& control);

}  // namespace Fingertip
}  // namespace engine

#pragma once
#include <glm/vec3.hpp>

namespace engine {
class Object;
}

// Makes an effect, unrotated at a point of the world. It is destroyed with the board, and the volume setting
// of effects applies to its sounds. It comes from the pool if that holds the template; engine::Pool::Return
// ends it in either case.
engine::Object& MakeEffect(const engine::Object& source, glm::vec3 at);

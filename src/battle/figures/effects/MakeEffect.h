#pragma once
#include <glm/vec3.hpp>

namespace engine {
class Object;
}

// What shows in a battle for a while: unrotated at a point of the world, gone with the board, its sounds as
// loud as all others. From the pool if that holds the template; engine::Pool::Return ends either kind.
engine::Object& MakeEffect(const engine::Object& source, glm::vec3 at);

#pragma once
#include <glm/vec2.hpp>
#include <optional>
#include <string>
#include <vector>

namespace engine {
class Object;
}

// What a finger can reach, for whoever plays the client without eyes. Points are pixels from the bottom left.
namespace engine::Finger {

std::optional<glm::vec2> PointOf(const Object& object);  // its middle, if a camera or canvas shows it
// Why a finger would not reach the object there, or nothing.
std::string Covered(const Object& object, glm::vec2 point);

struct Reached {
    std::string Path{};
    glm::vec2 Middle{0, 0};
};
std::vector<Reached> Controls();  // all that answer a tap on their middle now

}  // namespace engine::Finger

#pragma once
#include <glm/vec2.hpp>
#include <optional>
#include <string>
#include <vector>

namespace engine {
class Object;
}

// What a finger can reach, for scripts that play the client. Points are pixels from the bottom left.
namespace engine::Finger {

std::optional<glm::vec2> PointOf(const Object& object);  // its middle; empty if no camera could show it
// Why a finger would not reach the object at this point; empty if it would. An object that is no widget
// counts as reached wherever the point is on the screen.
std::string Covered(const Object& object, glm::vec2 point);

struct Reached {
    std::string Path{};
    glm::vec2 Middle{0, 0};
};
std::vector<Reached> Controls();  // all controls that answer a tap on their middle now

// The area where a tap hits a control, measured across and down through its middle, up to one fingertip in
// each direction.
struct Room {
    std::string Path{};
    glm::vec2 Size{0, 0};                             // in fingertips, at most 2; a finger needs 1
    bool IsTightAcross = false, IsTightDown = false;  // the area ends at a neighbour or an edge
};
std::vector<Room> Rooms();  // the areas of all controls

}  // namespace engine::Finger

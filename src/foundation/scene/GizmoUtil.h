#pragma once
#include <glm/vec3.hpp>

namespace engine {
class Transform;
}

// Draws the outlines of boards, camera areas and obstacles, each for one frame. Does nothing unless a
// developer sets IsShown.
namespace GizmoUtil {

extern bool IsShown;

// `sizeX` and `sizeZ` are half of the box's sides. Its corner lies `offsetX` to the left of the place and
// `offsetZ` behind it.
void DrawBox(const engine::Transform& place, float offsetX, float offsetZ, float sizeX, float sizeZ);
void DrawBox(glm::vec3 corner, float sizeX, float sizeZ);  // along the world's axes

}  // namespace GizmoUtil

#pragma once
#include <glm/vec3.hpp>

namespace engine {
class Transform;
}

// Shows how far boards, cameras and obstacles reach, for one frame each time. Off unless a developer sets
// IsShown.
namespace GizmoUtil {

extern bool IsShown;

// Sizes are half of the sides; the corner lies at the offset to the left and behind.
void DrawBox(const engine::Transform& place, float offsetX, float offsetZ, float sizeX, float sizeZ);
void DrawBox(glm::vec3 corner, float sizeX, float sizeZ);  // along the world's axes

}  // namespace GizmoUtil

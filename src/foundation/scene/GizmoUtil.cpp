/*
 * Draws a box on the ground as a closed line on a temporary object. Both DrawBox forms reduce
 * their input to a corner and two full side vectors for Draw, so a caller must draw again each
 * frame to keep the box visible.
 */
#include "foundation/scene/GizmoUtil.h"

#include "engine/core/Object.h"
#include "engine/scene/LineRenderer.h"

namespace {

constexpr float Lift = 0.3F;  // height of the lines above the ground

// A line that exists for one frame.
class DebugLine : public engine::LineRenderer {
  public:
    void OnFrame() override { engine::Destroy(Host()); }
};

void Draw(glm::vec3 corner, glm::vec3 right, glm::vec3 forward) {
    if (!GizmoUtil::IsShown) return;
    auto& line = engine::Object::Create("Gizmo").Add<DebugLine>();
    // The first corner comes again as the fifth point to close the outline.
    line.Points = {corner, corner + right, corner + right + forward, corner + forward, corner};
    line.StartWidth = line.EndWidth = 0.05F;
}

}  // namespace

bool GizmoUtil::IsShown = false;

void GizmoUtil::DrawBox(const engine::Transform& place, float offsetX, float offsetZ, float sizeX,
                        float sizeZ) {
    const glm::vec3 right = place.Right(), forward = place.Forward();
    // With offsetX and sizeX both 3, the box runs from 3 left of the place to 3 right of it, so
    // equal values centre it.
    Draw(place.Position() - right * offsetX - forward * offsetZ + glm::vec3(0, Lift, 0), right * 2.0F * sizeX,
         forward * 2.0F * sizeZ);
}

void GizmoUtil::DrawBox(glm::vec3 corner, float sizeX, float sizeZ) {
    Draw(corner, {2 * sizeX, 0, 0}, {0, 0, 2 * sizeZ});
}

/*
 * Each component here copies or derives one part of its object's transform from the camera, a
 * target or a parent, and does so again every frame, so changes made elsewhere to that part do not
 * last. The exception is DestroyOnDisable, which destroys its object. The camera is looked up anew
 * each time, and without a camera or target the object stays as it is.
 */
#include "foundation/scene/Facing.h"

#include "engine/authored/Registry.h"
#include "engine/core/Object.h"
#include "engine/scene/Camera.h"

#include <glm/geometric.hpp>

AUTHORED(Billboard, Component, VerticalOnly);
AUTHORED(Billboard2, Component);
AUTHORED(CamLookat, Component, Target);
AUTHORED(LookAtAxis, Component, LookAt);
AUTHORED(FollowScale, Component, FollowTarget);
AUTHORED(FollowTargetLocal, Component, Target);
AUTHORED(DestroyOnDisable, Component);
AUTHORED(MiscData, Component, Data0);

void Billboard::OnLateFrame() {
    const engine::Camera* camera = engine::Camera::Main();
    if (!camera) return;
    glm::vec3 forward = camera->Host().Transform().Forward();
    if (VerticalOnly) forward.y = 0;
    // An upright object keeps its rotation while the camera looks straight down or up.
    if (glm::dot(forward, forward) > 1e-8F) Host().Transform().SetRotation(engine::LookRotation(forward));
}

void Billboard2::OnLateFrame() {
    const engine::Camera* camera = engine::Camera::Main();
    if (!camera) return;
    const glm::vec3 place = Host().Transform().Position();
    // Looks at the camera's mirror point on the far side: with the camera at z 0 and the object at
    // z 5, that is z 10.
    Host().Transform().LookAt(place + (place - camera->Host().Transform().Position()));
}

void CamLookat::OnFrame() {
    if (Target) Host().Transform().LookAt(Target->Transform().Position());
}

void LookAtAxis::OnFrame() {
    const engine::Object* parent = Host().Parent();
    Host().Transform().LookAt(Host().Transform().Position() + LookAt,
                              parent ? parent->Transform().Up() : glm::vec3(0, 1, 0));
}

void FollowScale::OnLateFrame() {
    if (FollowTarget) Host().Transform().SetLocalScale(FollowTarget->Transform().LocalScale());
}

void FollowTargetLocal::Follow() {
    // Copies the local value without converting it, so the two objects meet in the world only if
    // their parents' transforms agree.
    if (Target) Host().Transform().SetLocalPosition(Target->Transform().LocalPosition());
}

void DestroyOnDisable::OnDisabled() { engine::Destroy(Host()); }

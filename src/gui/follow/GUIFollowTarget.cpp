/*
 * Places an element at a widget's position or, if there is no widget, at the screen point where
 * the main camera sees a scene object. Place keeps no state of its own, and GUILookAndStretch uses
 * it too.
 */
#include "gui/follow/GUIFollowTarget.h"

#include "engine/authored/Registry.h"
#include "engine/scene/Camera.h"

AUTHORED(GUIFollowTarget, Component, TargetRect, Target, offset);

void GUIFollowTarget::OnLateFrame() { Place(Host(), TargetRect.Get(), Target.Get(), offset); }

void GUIFollowTarget::Place(engine::Object& element, const engine::Object* widget,
                            const engine::Object* thing, glm::vec3 offset) {
    // The widget wins if both are given.
    if (widget) {
        element.Transform().SetPosition(widget->Transform().Position() + offset);
        return;
    }
    // Without a scene object or a main camera the element stays where it is.
    const engine::Camera* camera = thing ? engine::Camera::Main() : nullptr;
    if (!camera) return;
    const glm::vec3 seen = camera->WorldToScreen(thing->Transform().Position());
    element.Transform().SetPosition(glm::vec3(seen.x, seen.y, element.Transform().Position().z) + offset);
}

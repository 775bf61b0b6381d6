#pragma once
#include "engine/core/Component.h"
#include "engine/core/Object.h"

// Keeps its object over a widget, or over an object of the 3D scene as the main camera sees it. Without a
// target it stays where it is.
class GUIFollowTarget : public engine::Component {
  public:
    engine::Ref<engine::Object> TargetRect{};
    engine::Ref<engine::Object> Target{};
    glm::vec3 offset{0, 0, 0};  // pixels

    void OnLateFrame() override;

    static void Place(engine::Object& element, const engine::Object* widget, const engine::Object* thing,
                      glm::vec3 offset);
};

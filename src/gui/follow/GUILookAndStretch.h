#pragma once
#include "engine/core/Component.h"
#include "engine/core/Object.h"

// Stretches its object from one place to another, or to the finger: glow lines, arrows during a drag.
class GUILookAndStretch : public engine::Component {
  public:
    engine::Ref<engine::Object> FollowTargetRect{};  // where the picture begins: see GUIFollowTarget
    engine::Ref<engine::Object> FollowTarget{};
    glm::vec3 FollowOffset{0, 0, 0};
    engine::Ref<engine::Object> LookTargetRect{};  // where the picture ends
    float StretchWidth = 0;
    bool FollowCursor = false;
    float MinLength = 0;

    void OnLateFrame() override;
};

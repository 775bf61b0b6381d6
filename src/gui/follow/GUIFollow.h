#pragma once
#include "engine/core/Component.h"
#include "engine/core/Object.h"

// Moves its object to where the target is, on one axis or both.
class GUIFollow : public engine::Component {
  public:
    engine::Ref<engine::Object> Target{};
    bool FollowX = false, FollowY = false;

    void OnFrame() override;
};

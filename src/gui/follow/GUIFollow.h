#pragma once
#include "engine/core/Component.h"
#include "engine/core/Object.h"

// Moves its object to where the target is, on one axis or both.
// No asset uses it yet.
class GUIFollow : public engine::Component {
  public:
    engine::Ref<engine::Object> Target{};
    bool FollowX = false, FollowY = false;

    void OnFrame() override;
};

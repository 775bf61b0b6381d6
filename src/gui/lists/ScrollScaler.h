#pragma once
#include "engine/core/Component.h"
#include "engine/core/Curve.h"
#include "engine/core/Object.h"

#include <glm/vec3.hpp>

// Gives an item the size that belongs to its place across the screen, and hides it beyond the edges.
// No asset uses it yet.
class ScrollScaler : public engine::Component {
  public:
    engine::Curve Curve{};  // size by place: 0 is the left edge, 1 the right
    engine::Ref<engine::Object> Content{};

    void OnCreated() override;
    void OnStarted() override { Scale(); }
    void OnLateFrame() override { Scale(); }

  private:
    void Scale();
    glm::vec3 _baseScale{1, 1, 1};
};

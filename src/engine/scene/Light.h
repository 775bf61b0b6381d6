#pragma once
#include "engine/core/Component.h"
#include "engine/render/Stage.h"

namespace engine {

// A lamp that shines in all directions, up to its range.
class Light : public Component, public Drawable {
  public:
    void OnEnabled() override { EnterStage(); }
    void OnDisabled() override { LeaveStage(); }
    void Draw(DrawList& list) override;

    engine::Color Color{1, 0.85f, 0.6f, 1};
    float Intensity = 1.5f;
    float Range = 5;
};

}  // namespace engine

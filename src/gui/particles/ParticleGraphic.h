#pragma once
#include "engine/render/QuadBatch.h"
#include "engine/ui/Graphic.h"

#include <vector>

namespace engine {
class ParticlePlayer;
}

// Shows the particles of its object among widgets, in the order of the tree: above what stands before it and
// below what comes after. Their sizes and speeds are canvas units. Their depth is dropped, and the circle of
// an emitter with the shape Circle lies flat on the screen.
class ParticleGraphic : public engine::Graphic {
  public:
    ParticleGraphic() { TakesTouches = false; }

    void Build(engine::QuadMesh& mesh) override;
    engine::Rect Reach() const override;

    void OnCreated() override;
    void OnLateFrame() override;
    void OnDisabled() override;

  private:
    engine::Ref<engine::ParticlePlayer> _player{};
    std::vector<engine::QuadVertex> _corners{};  // corners of this frame's particles
};

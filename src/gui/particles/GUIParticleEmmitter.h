#pragma once
#include "engine/core/Component.h"

class GUIParticle;
namespace engine {
class Image;
}

// Lets small pictures rise from all over its rectangle, such as the glitter over a heap of gold.
class GUIParticleEmmitter : public engine::Component {
  public:
    engine::Ref<GUIParticle> ParticleTemplate{};
    float EmitRate = 10;                       // particles a second, but at most one a frame
    engine::Ref<engine::Image> LockToImage{};  // no particles while this image is invisible
    bool EmitEnabled = true;

    void EmitParticle();
    void ParticleCompleted(GUIParticle& particle);

    void OnFrame() override;
    void OnDisabled() override { _lastEmit = 0; }

  private:
    bool MayEmit() const;

    float _lastEmit = 0;  // seconds since the last particle
};

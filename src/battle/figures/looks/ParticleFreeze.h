#pragma once
#include "engine/core/Component.h"

// Set on particles of a unit's model: the moment of the particles that the unit's portrait shows.
// No asset uses it yet.
class ParticleFreeze : public engine::Component {
  public:
    float Time = 0;         // seconds after the start of the particles
    bool Realtime = false;  // shows this moment in every frame, so that an author can choose Time

    void OnFrame() override;
};

#pragma once
#include "engine/core/Component.h"

// On particles of a unit's model: the moment in which his portrait shows them.
class ParticleFreeze : public engine::Component {
  public:
    float Time = 0;         // seconds after their start
    bool Realtime = false;  // holds them there in every frame, to find the right moment

    void OnFrame() override;
};

#pragma once
#include "engine/core/Object.h"

namespace engine {
class ParticlePlayer;
}

// Keeps particles at an object that moves, without lying below it.
class GUIParticleSystem : public engine::Component {
  public:
    engine::Ref<engine::Object> FollowPosition{};  // and how it is turned
    engine::Ref<engine::Object> FollowScale{};

    // From the pool, if it holds the template: then at the top of the scene, else below the parent.
    static engine::ParticlePlayer* InstantiateOnObject(const engine::Object& source, engine::Object& parent,
                                                       engine::Object* followPosition,
                                                       engine::Object* followScale);
    void Refresh();

    void OnLateFrame() override { Refresh(); }
};

#pragma once
#include "engine/core/Object.h"

namespace engine {
class ParticlePlayer;
}

// Keeps particles at the place of a moving object that is not their parent.
class GUIParticleSystem : public engine::Component {
  public:
    // The object whose place and rotation the particles follow.
    engine::Ref<engine::Object> FollowPosition{};
    engine::Ref<engine::Object> FollowScale{};

    // Takes the particles from the pool if it holds the template, and gives them no parent. Else copies them
    // as a child of `parent`.
    static engine::ParticlePlayer* InstantiateOnObject(const engine::Object& source, engine::Object& parent,
                                                       engine::Object* followPosition,
                                                       engine::Object* followScale);
    void Refresh();

    void OnLateFrame() override { Refresh(); }
};

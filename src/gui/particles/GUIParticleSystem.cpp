/*
 * Gives a particle object, pooled or copied, a follower that takes place, rotation and scale from
 * other objects in each late frame.
 */
#include "gui/particles/GUIParticleSystem.h"

#include "engine/authored/Registry.h"
#include "engine/core/Pool.h"
#include "engine/scene/ParticlePlayer.h"

AUTHORED(GUIParticleSystem, Component, FollowPosition, FollowScale);

engine::ParticlePlayer* GUIParticleSystem::InstantiateOnObject(const engine::Object& source,
                                                               engine::Object& parent,
                                                               engine::Object* followPosition,
                                                               engine::Object* followScale) {
    engine::Pool* pool = engine::Pool::Instance();
    engine::Object* pooled = pool ? pool->Spawn(source) : nullptr;
    engine::Object& copy = pooled ? *pooled : engine::Copy(source, &parent);
    // An object from the pool may still have the scale, place and follower of its last use. So the
    // first two are reset, an existing follower is used again, and both its targets are
    // overwritten, even with null.
    copy.Transform().SetLocalScale(1);
    copy.Transform().SetLocalPosition({0, 0, 0});
    auto* follower = copy.Get<GUIParticleSystem>();
    if (!follower) follower = &copy.Add<GUIParticleSystem>();
    follower->FollowPosition = followPosition;
    follower->FollowScale = followScale;
    // Moves the particles at once; otherwise they would stay at the local origin until
    // OnLateFrame.
    follower->Refresh();
    return copy.Get<engine::ParticlePlayer>();
}

void GUIParticleSystem::Refresh() {
    engine::Transform& place = Host().Transform();
    if (FollowPosition) {
        place.SetPosition(FollowPosition->Transform().Position());
        place.SetRotation(FollowPosition->Transform().Rotation());
    }
    if (FollowScale) place.SetLocalScale(FollowScale->Transform().LocalScale());
}

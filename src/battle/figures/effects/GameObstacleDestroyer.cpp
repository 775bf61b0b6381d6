/*
 * Switches on the animator of a breaking obstacle and calls back once when its clip reports the
 * end.
 */
#include "battle/figures/effects/GameObstacleDestroyer.h"

#include "engine/animation/Animator.h"
#include "engine/authored/Registry.h"
#include "engine/core/Surely.h"

#include <utility>

AUTHORED(GameObstacleDestroyer, ClipSounds, Animator, AnimationDone);

void GameObstacleDestroyer::PlayDestruction(Callback done) {
    _callback = engine::Surely(*this, std::move(done));
    if (Animator) Animator->SetOn(true);
    // Without a ready animator no clip would call AnimationDone, so the destruction ends at once.
    if (!Animator || !Animator->IsReady()) AnimationDone();
}

void GameObstacleDestroyer::AnimationDone() {
    if (const Callback done = std::exchange(_callback, nullptr)) done();
}

#include "battle/figures/effects/GameObstacleDestroyer.h"

#include "engine/animation/Animator.h"
#include "engine/authored/Registry.h"
#include "engine/sound/Sound.h"

#include <utility>

AUTHORED(GameObstacleDestroyer, Component, Animator, SoundClips, AnimationDone);

void GameObstacleDestroyer::PlayDestruction(Callback done) {
    _callback = std::move(done);
    AnimationDone();
}

void GameObstacleDestroyer::AnimationDone() {
    if (const Callback done = std::exchange(_callback, nullptr)) done();
}

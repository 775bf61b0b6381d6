#include "battle/figures/effects/GameHeroSpawnOptions.h"

#include "engine/authored/Registry.h"
#include "engine/sound/Sound.h"

#include <utility>

AUTHORED(GameHeroSpawnOptions, Component, PointAtLevelObject, SpawnAnimation, SoundClips, SpawnDone,
         AnimationDone);

void GameHeroSpawnOptions::PerformSpawn(Callback done) {
    _callback = std::move(done);
    End();
}

void GameHeroSpawnOptions::End() {
    if (const Callback done = std::exchange(_callback, nullptr)) done();
}

#include "battle/figures/effects/GameHeroSpawnOptions.h"

#include "battle/board/BattleBoard.h"
#include "battle/figures/animators/StateMachineAnimator.h"
#include "battle/figures/units/GameHero.h"
#include "engine/animation/Animator.h"
#include "engine/authored/Registry.h"
#include "engine/core/Log.h"
#include "engine/core/Surely.h"

#include <utility>

AUTHORED(GameHeroSpawnOptions, ClipSounds, PointAtLevelObject, SpawnAnimation, SpawnDone, AnimationDone);

void GameHeroSpawnOptions::PerformSpawn(Callback done) {
    _callback = engine::Surely(*this, std::move(done));
    FaceLevelObject();
    if (!SpawnAnimation || !StartAnimation()) End();
}

void GameHeroSpawnOptions::FaceLevelObject() const {
    const engine::Object* target =
        PointAtLevelObject.empty() ? nullptr : BattleBoard::Instance().LevelObject(PointAtLevelObject);
    if (!target) return;
    engine::LogInfo("GAMEHERO SPAWN POINT AT " + target->Name());
    const auto* hero = Host().Get<GameHero>();
    engine::Transform& place = (hero && hero->Anchor ? *hero->Anchor : Host()).Transform();
    glm::vec3 point = target->Transform().Position();
    point.y = place.Position().y;
    place.LookAt(point);
}

bool GameHeroSpawnOptions::StartAnimation() const {
    const auto* states = Host().GetBelow<StateMachineAnimator>();
    if (!states) return false;
    auto* animator = states->Animator ? states->Animator.Get() : states->Host().GetBelow<engine::Animator>();
    if (!animator || !animator->IsReady() || !animator->HasParameter("Spawn")) return false;
    engine::LogInfo("SPAWN ANIMATION " + Host().Name());
    animator->SetBool("Spawn", true);
    return true;
}

void GameHeroSpawnOptions::End() {
    if (const Callback done = std::exchange(_callback, nullptr)) done();
}

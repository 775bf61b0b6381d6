/*
 * Turns a new unit to an object on the board, lets it grow and starts its spawn animation.
 * PerformSpawn calls back when the clip calls SpawnDone or AnimationDone, or at once if no
 * animation starts. Growth runs alongside and does not delay the callback.
 */
#include "battle/figures/effects/GameHeroSpawnOptions.h"

#include "battle/board/BattleBoard.h"
#include "battle/figures/animators/StateMachineAnimator.h"
#include "battle/figures/units/GameHero.h"
#include "engine/animation/Animator.h"
#include "engine/authored/Registry.h"
#include "engine/core/Log.h"
#include "engine/core/Surely.h"
#include "engine/core/Tween.h"

#include <utility>

AUTHORED(GameHeroSpawnOptions, ClipSounds, PointAtLevelObject, SpawnAnimation, GrowTime, SpawnDone,
         AnimationDone);

namespace {

constexpr float SizeAtFirst = 0.1F;

}  // namespace

void GameHeroSpawnOptions::PerformSpawn(Callback done) {
    // Stored before anything starts, because End may run within this same call.
    _callback = engine::Surely(*this, std::move(done));
    FaceLevelObject();
    if (GrowTime > 0) Grow();
    // If the animation cannot start, no clip will report its end, so the spawn ends here.
    if (!SpawnAnimation || !StartAnimation()) End();
}

engine::Object& GameHeroSpawnOptions::Figure() const {
    const auto* hero = Host().Get<GameHero>();
    return hero && hero->Anchor ? *hero->Anchor : Host();
}

void GameHeroSpawnOptions::Grow() const {
    engine::Transform& place = Figure().Transform();
    // The present size is the goal: a scale of 2 begins at 0.2 and grows back to 2.
    const glm::vec3 size = place.LocalScale();
    const auto grow = [&place, size](float share) { place.SetLocalScale(size * share); };
    grow(SizeAtFirst);
    engine::Tweens::Value(Figure(), "size", SizeAtFirst, 1, GrowTime, grow,
                          {.Curve = engine::Ease::CubicOut});
}

void GameHeroSpawnOptions::FaceLevelObject() const {
    const engine::Object* target =
        PointAtLevelObject.empty() ? nullptr : BattleBoard::Instance().LevelObject(PointAtLevelObject);
    if (!target) return;
    engine::LogInfo("GAMEHERO SPAWN POINT AT " + target->Name());
    engine::Transform& place = Figure().Transform();
    glm::vec3 point = target->Transform().Position();
    // Aims at the figure's own height, so that it turns without tilting up or down.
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
    // Taking the callback out first makes later calls do nothing, so a clip may call both
    // SpawnDone and AnimationDone.
    if (const Callback done = std::exchange(_callback, nullptr)) done();
}

/*
 * Shuffles the targets, fires a projectile at each of the first ones and strikes the rest from a
 * second routine that runs alongside. Each projectile counts as one part and the whole rest as one
 * more, so the effect ends when both are done. The projectiles carry no attack; their callbacks
 * strike.
 */
#include "battle/figures/effects/attack/MultiTargetProjectile.h"

#include "battle/board/BattleBoard.h"
#include "engine/authored/Registry.h"
#include "engine/core/Log.h"
#include "engine/data/Random.h"
#include "foundation/text/Util.h"

#include <algorithm>
#include <glm/common.hpp>

AUTHORED(MultiTargetProjectile, CombinedEffect, StartPoints, InitialDelay, FireInterval, FireIntervalRandom,
         TargetDistanceInterval, MaxMainTargets, ExtraTargetsDamageTime, MainHitOnPositions,
         MainHitOnPositionsRadius);

namespace {

constexpr double BetweenOthers = 0.2;
constexpr size_t ManySounds = 5;  // with more projectiles, only every second one is heard

glm::vec3 Near(glm::vec3 point, float radius) {
    // The area is a square: with a radius of 3, x and z each shift by up to 3, and the height
    // stays.
    const float x = engine::Random::Float(-radius, radius), z = engine::Random::Float(-radius, radius);
    return point + glm::vec3(x, 0, z);
}

}  // namespace

void MultiTargetProjectile::OnInit() {
    Entries targets = TargetAttacks;
    Util::Shuffle(targets);
    Host().Transform().SetPosition(Middle());
    // Comes after SetPosition, because the places are scattered around the host.
    if (MainHitOnPositions) AddPlaces(targets);
    FaceAwayFrom(Origin);

    // With 5 targets and a MaxMainTargets of 2, two get projectiles, three become the others, and
    // Await is given 3.
    const size_t count =
        MaxMainTargets < 0 ? targets.size() : std::min(targets.size(), static_cast<size_t>(MaxMainTargets));
    const auto firstOther = targets.begin() + static_cast<std::ptrdiff_t>(count);
    const Entries others(firstOther, targets.end());
    targets.erase(firstOther, targets.end());
    Await(count + (others.empty() ? 0 : 1));
    if (!targets.empty()) engine::StartRoutineFor(*this, FireAt(targets));
    if (!others.empty()) engine::StartRoutineFor(*this, StrikeOthers(others));
}

glm::vec3 MultiTargetProjectile::Middle() const {
    if (Attack && Attack->TargetPosition) {
        engine::LogInfo("TARGETPOSITION: " + Attack->TargetPosition->ToString());
        return BattleBoard::Instance().TilePosition(*Attack->TargetPosition);
    }
    if (TargetAttacks.empty()) return Origin;
    glm::vec3 low = TargetAttacks.front()->TargetPosition, high = low;
    const float height = low.y;
    for (const AttackRecord::Entry& entry : TargetAttacks) {
        low = glm::min(low, entry->TargetPosition);
        high = glm::max(high, entry->TargetPosition);
    }
    // The height is that of the first target; only x and z are taken from the middle of the
    // outermost targets.
    return {(low.x + high.x) / 2, height, (low.z + high.z) / 2};
}

void MultiTargetProjectile::AddPlaces(Entries& targets) const {
    for (int32_t i = 0; i < MaxMainTargets; ++i) {
        const auto& place = targets.emplace_back(std::make_shared<AttackRecord::TargetAttack>());
        place->TargetPosition = Near(Host().Transform().Position(), MainHitOnPositionsRadius);
    }
    // Puts the added places first, where the projectiles are given out. With 5 targets and a
    // MaxMainTargets of 2, both projectiles go to places and all 5 targets are struck as others.
    std::reverse(targets.begin(), targets.end());
}

engine::Routine MultiTargetProjectile::FireAt(Entries targets) {
    co_await engine::Seconds(InitialDelay);
    for (size_t i = 0; i < targets.size(); ++i) {
        const float jitter = engine::Random::Float(-FireIntervalRandom, FireIntervalRandom);
        co_await engine::Seconds(FireInterval + jitter);
        Fire(i, targets.size(), targets[i]);
    }
}

void MultiTargetProjectile::Fire(size_t number, size_t count, const AttackRecord::Entry& target) {
    // The captured pointer keeps the entry alive until the projectile is done, which may be after
    // FireAt has ended.
    Callback done = InThisUse([this, target] {
        Strike(*target);
        InstanceCompleted();
    });
    const glm::vec3 aim = Near(target->TargetPosition, std::max(TargetDistanceInterval, 0.0F));
    // Start points are used in turn: with 3 of them, projectile 3 begins at the first again.
    const engine::Object* start =
        StartPoints.empty() ? nullptr : StartPoints[number % StartPoints.size()].Get();
    const glm::vec3 from = start ? start->Transform().Position() : aim;
    BaseEffectAttack* part = MakePart(from);
    // The dropped callback still strikes the target and counts the part, a frame later.
    if (!part) return;
    // Numbers begin at 0: of 6 projectiles 1, 3 and 5 are muted, of 5 none.
    if (number % 2 == 1 && count > ManySounds) part->Mute();
    part->InitPart(from, aim, nullptr, {}, std::move(done));
    part->Fire();
}

engine::Routine MultiTargetProjectile::StrikeOthers(Entries targets) {
    co_await engine::Seconds(ExtraTargetsDamageTime);
    for (const AttackRecord::Entry& target : targets) {
        Strike(*target);
        co_await engine::Seconds(BetweenOthers);
    }
    // One call for the whole group, which Await counted as one.
    InstanceCompleted();
}

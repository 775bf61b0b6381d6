/*
 * Makes a switched-off part at each start point, and a routine then switches them on one by one.
 * The parts carry no attack: when the last has called back, all entries are struck together.
 */
#include "battle/figures/effects/attack/MultiProjectile.h"

#include "engine/authored/Registry.h"

#include <utility>

AUTHORED(MultiProjectile, CombinedEffect, StartPoints, InitialDelay, FireInterval);

void MultiProjectile::OnInit() {
    _targetPos = AimPoint();
    Host().Transform().LookAt(_targetPos);
    _instances.clear();
    Await(StartPoints.size());
    if (!IsPlaying()) return;
    for (const auto& point : StartPoints) {
        const glm::vec3 from = point ? point->Transform().Position() : Origin;
        Callback done = InThisUse([this] { InstanceCompleted(); });
        BaseEffectAttack* part = MakePart(from);
        // The dropped callback still runs a frame later, so a start point without a part does not
        // hold up the count.
        if (!part) continue;
        part->SetOn(false);
        part->InitPart(from, _targetPos, nullptr, {}, std::move(done));
        _instances.emplace_back(*part);
    }
    engine::StartRoutineFor(*this, Play());
}

engine::Routine MultiProjectile::Play() {
    co_await engine::Seconds(InitialDelay);
    for (size_t i = 0; i < _instances.size(); ++i) {
        co_await engine::Seconds(FireInterval);
        // The slot is emptied as its part starts, so OnDisabled returns only parts that still wait
        // and leaves those in flight alone.
        if (const auto part = std::exchange(_instances[i], nullptr)) part->SetOn(true);
    }
}

void MultiProjectile::OnLastInstance() {
    for (const AttackRecord::Entry& entry : AttackRecord::Entries(TargetAttacks)) Strike(*entry);
    Completed();
}

// Parts that have not started go back to the pool here: nothing else would return them.
void MultiProjectile::OnDisabled() {
    for (const auto& part : std::exchange(_instances, {}))
        if (part) engine::Pool::Return(part->Host());
    CombinedEffect::OnDisabled();
}

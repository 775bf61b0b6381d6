/*
 * Moves to the aim point, turns away from Origin, and then strikes from a routine between two
 * waits.
 */
#include "battle/figures/effects/attack/AttackPoint.h"

#include "engine/authored/Registry.h"

AUTHORED(AttackPoint, BaseEffectAttack, DamageDelay, TotalDuration);

void AttackPoint::OnInit() {
    Host().Transform().SetPosition(AimPoint());
    FaceAwayFrom(Origin);
    engine::StartRoutineFor(*this, Play());
}

engine::Routine AttackPoint::Play() {
    co_await engine::Seconds(DamageDelay);
    engine::RoutineHandle hits = engine::StartRoutineFor(*this, StrikeInTurn());
    co_await hits;
    // With a DamageDelay of 0.5 and a TotalDuration of 2, 1.5 seconds are left.
    co_await engine::Seconds(TotalDuration - DamageDelay);
    Completed();
}

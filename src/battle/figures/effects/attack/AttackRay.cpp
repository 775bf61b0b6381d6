/*
 * Counts Duration down by the frame time and completes in the first frame that reaches 0.
 */
#include "battle/figures/effects/attack/AttackRay.h"

#include "engine/authored/Registry.h"
#include "engine/core/Clock.h"

AUTHORED(AttackRay, BaseEffectAttack, Duration);

void AttackRay::OnFrame() {
    if (!IsPlaying()) return;
    _left -= engine::Clock::Delta();
    if (_left <= 0) Completed();
}

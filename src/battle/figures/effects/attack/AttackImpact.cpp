/*
 * Does nothing unless it is playing; otherwise it makes the impact and completes in the same call.
 */
#include "battle/figures/effects/attack/AttackImpact.h"

#include "battle/figures/effects/MakeEffect.h"
#include "engine/authored/Registry.h"

AUTHORED(AttackImpact, BaseEffectAttack, ImpactTemplate);

void AttackImpact::Fire() {
    if (!IsPlaying()) return;
    if (ImpactTemplate) MakeEffect(*ImpactTemplate, Host().Transform().Position());
    Completed();
}

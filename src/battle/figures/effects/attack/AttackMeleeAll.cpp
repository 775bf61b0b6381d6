/*
 * Makes its impact at Origin and completes inside OnInit, with no routine and no wait.
 */
#include "battle/figures/effects/attack/AttackMeleeAll.h"

#include "battle/figures/effects/MakeEffect.h"
#include "engine/authored/Registry.h"

AUTHORED(AttackMeleeAll, BaseEffectAttack, ImpactTemplate);

void AttackMeleeAll::OnInit() {
    if (ImpactTemplate) MakeEffect(*ImpactTemplate, Origin);
    Completed();
}

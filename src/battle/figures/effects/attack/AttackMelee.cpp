/*
 * Makes one impact for each entry and completes one FireInterval after the last.
 */
#include "battle/figures/effects/attack/AttackMelee.h"

#include "battle/figures/effects/MakeEffect.h"
#include "engine/authored/Registry.h"

AUTHORED(AttackMelee, BaseEffectAttack, ImpactTemplate, FireInterval);

void AttackMelee::OnInit() { engine::StartRoutineFor(*this, Play()); }

engine::Routine AttackMelee::Play() {
    const glm::vec3 here = Host().Transform().Position();
    // The routine keeps its own copy, so the loop does not depend on TargetAttacks across the
    // waits.
    const AttackRecord::Entries entries = TargetAttacks;
    // With no targets there is still one impact, at the host.
    if (entries.empty() && ImpactTemplate) MakeEffect(*ImpactTemplate, here);
    for (const AttackRecord::Entry& entry : entries) {
        if (ImpactTemplate) MakeEffect(*ImpactTemplate, PositionOnAttacker ? here : entry->TargetPosition);
        co_await engine::Seconds(FireInterval);
    }
    Completed();
}

/*
 * Counts the parts still running and calls OnLastInstance at 0. Each part given to Await must be
 * matched by exactly one InstanceCompleted.
 */
#include "battle/figures/effects/attack/CombinedEffect.h"

#include "engine/authored/Registry.h"

AUTHORED(CombinedEffect, BaseEffectAttack, EffectTemplate);

void CombinedEffect::Await(size_t instances) {
    _instanceCount = instances;
    if (instances == 0) OnLastInstance();
}

void CombinedEffect::InstanceCompleted() {
    if (--_instanceCount == 0) OnLastInstance();
}

BaseEffectAttack* CombinedEffect::MakePart(glm::vec3 at) const {
    return EffectTemplate ? InstantiateOrSpawn(*EffectTemplate, at) : nullptr;
}

/*
 * Puts a copy of the explosion template at ExplosionPos, or at the effect's own place if none is
 * set, on each reaction.
 */
#include "battle/figures/effects/EffectOnGoingExplosion.h"

#include "battle/figures/effects/MakeEffect.h"
#include "engine/authored/Registry.h"

AUTHORED(EffectOnGoingExplosion, EffectOngoingReaction, ExplosionPos, ExplosionTemplate);

void EffectOnGoingExplosion::React() {
    if (!ExplosionTemplate) return;
    const engine::Object& place = ExplosionPos ? *ExplosionPos : Host();
    MakeEffect(*ExplosionTemplate, place.Transform().Position());
}

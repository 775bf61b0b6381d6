/*
 * Sets the brightness of the unit above at the start. The end sets it to 1, not to whatever it was
 * before the effect.
 */
#include "battle/figures/effects/EffectOngoingStealth.h"

#include "battle/figures/looks/ControlBrightness.h"
#include "battle/figures/units/GameUnit.h"
#include "engine/authored/Registry.h"

AUTHORED(EffectOngoingStealth, BaseEffectOngoing, Brightness);

void EffectOngoingStealth::OnEffectStart() {
    if (const auto* unit = Host().GetAbove<GameUnit>()) ControlBrightness::Set(*unit, Brightness);
}

void EffectOngoingStealth::OnEffectEnd() {
    if (const auto* unit = Host().GetAbove<GameUnit>()) ControlBrightness::Set(*unit, 1);
}

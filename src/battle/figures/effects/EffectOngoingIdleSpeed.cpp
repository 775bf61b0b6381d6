/*
 * Changes the idle speed of the unit above shortly after the effect starts, and gives back the
 * usual speed when it ends.
 */
#include "battle/figures/effects/EffectOngoingIdleSpeed.h"

#include "battle/figures/animators/HeroAnimator.h"
#include "battle/figures/units/GameHero.h"
#include "engine/authored/Registry.h"

AUTHORED(EffectOngoingIdleSpeed, BaseEffectOngoing, Multipler);

namespace {

constexpr double UntilIdle = 0.1;  // seconds; by then a new unit plays its idle animation
constexpr float UsualSpeed = -1;

}  // namespace

void EffectOngoingIdleSpeed::OnEffectStart() {
    CallLater(UntilIdle, [this] { SetSpeed(Multipler); });
}

void EffectOngoingIdleSpeed::OnEffectEnd() {
    // Comes first, so that a delayed call still waiting cannot set Multipler again after the usual
    // speed is back.
    CancelCalls();
    SetSpeed(UsualSpeed);
}

void EffectOngoingIdleSpeed::SetSpeed(float factor) const {
    const auto* hero = Host().GetAbove<GameHero>();
    if (hero && hero->Animator()) hero->Animator()->ModifySpeed_Idle(factor);
}

/*
 * Answers a "damage" trigger with React and calls back after DelayComplete.
 */
#include "battle/figures/effects/EffectOngoingReaction.h"

#include "engine/authored/Registry.h"

#include <utility>

AUTHORED(EffectOngoingReaction, BaseEffectOngoing, DelayComplete);

void EffectOngoingReaction::OnCardTriggered(std::string_view type, Callback done) {
    // Other triggers, and an inactive object that could not play the routine, call back at once.
    if (type != "damage" || !Host().IsActiveInTree()) return done();
    StartRoutine(ReactAndWait(std::move(done)));
}

engine::Routine EffectOngoingReaction::ReactAndWait(Callback done) {
    React();
    co_await engine::Seconds(DelayComplete);
    done();
}

/*
 * Passes the card's marker count to the animator whenever it differs from the last one passed on.
 */
#include "battle/figures/effects/EffectOnGoingAnimator.h"

#include "engine/animation/Animator.h"
#include "engine/authored/Registry.h"
#include "state/cards/ServerCard.h"

AUTHORED(EffectOnGoingAnimator, BaseEffectOngoing, Animator, OnMarkers);

namespace {

constexpr const char* Markers = "markers";
constexpr int Triggered = -1;

}  // namespace

void EffectOnGoingAnimator::OnFrame() {
    if (!OnMarkers || !Animator || !Card() || Card()->Markers == _lastMarkers) return;
    _lastMarkers = Card()->Markers;
    Animator->SetInt(Markers, _lastMarkers);
}

// Leaves _lastMarkers alone, so the -1 stays until the count changes. Calls back at once, without
// waiting for the animation.
void EffectOnGoingAnimator::OnCardTriggered(std::string_view, Callback done) {
    if (Animator) Animator->SetInt(Markers, Triggered);
    done();
}

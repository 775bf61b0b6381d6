// Tells a marker that its reveal is over. Sits on the animator's state that plays it.
#include "engine/animation/Animator.h"
#include "engine/core/Object.h"
#include "screens/campaign/AreaMarker.h"

namespace {

struct AreaMarkerRevealed : engine::StateNotice {
    void OnExit(engine::Animator& animator) override {
        if (auto* marker = animator.Host().Get<AreaMarker>()) marker->RevealDone();
    }
};
STATE_NOTICE(AreaMarkerRevealed);

}  // namespace

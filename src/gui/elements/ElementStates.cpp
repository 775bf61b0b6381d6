// Notices for the states of a widget's animator: each acts on the animator's object when its state begins.
#include "engine/animation/Animator.h"
#include "engine/core/Object.h"

namespace {

struct DestroyElement : engine::StateNotice {
    void OnEnter(engine::Animator& animator) override { engine::Destroy(animator.Host()); }
};
struct DisableElement : engine::StateNotice {
    void OnEnter(engine::Animator& animator) override { animator.Host().SetActive(false); }
};
STATE_NOTICE(DestroyElement);
STATE_NOTICE(DisableElement);

}  // namespace

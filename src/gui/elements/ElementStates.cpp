// What widgets do when their animators enter or leave a state.
#include "engine/animation/Animator.h"
#include "engine/core/Object.h"
#include "engine/sound/Sound.h"
#include "foundation/sound/AudioUtil.h"

namespace {

struct DestroyElement : engine::StateNotice {
    void OnEnter(engine::Animator& animator) override { engine::Destroy(animator.Host()); }
};
struct DisableElement : engine::StateNotice {
    void OnEnter(engine::Animator& animator) override { animator.Host().SetActive(false); }
};
// Plays a sound when the state is left. Written as tells="SoundOnExit(sounds/door)".
struct SoundOnExit : engine::StateNotice {
    void OnExitWith(engine::Animator&, const std::string& sound) override {
        AudioUtil::PlayClip2D(engine::Sound::Load(sound), 1);
    }
};
STATE_NOTICE(SoundOnExit);
STATE_NOTICE(DestroyElement);
STATE_NOTICE(DisableElement);

}  // namespace

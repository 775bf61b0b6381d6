#pragma once
#include "battle/figures/animators/HeroAnimator.h"

#include <string>

namespace engine {
class ClipPlayer;
}

// Plays the clips of a model by their names.
class SimpleAnimator : public HeroAnimator {
  public:
    // ---- set on each model ----
    engine::Ref<engine::ClipPlayer> Player{};  // none: the first below
    std::string IdleAnimation = "idle", MoveAnimation = "run", HitAnimation = "hit",
                DeathAnimation = "death_1", IdleNonCombatAnimation = "idle_boring", WinAnimation = "win",
                LoseAnimation = "lose";
    std::string StandUpAnimation{};  // empty: he stands at once
    std::vector<std::string> AttackAnimations{};
    float IdleSpeed = 1;
    float IdleFade = 0, RunFade = 0, AttackFade = 0;  // seconds
    float AttackSoundTime = 0;                        // above 0: the sound comes in the middle of the swing
    float AttackSoundDelay = 0;
    float AttackHitTime = 0, AttackEndTime = 0;  // from the start of the swing

    const std::string& CurrentIdleAnimation() const;
    void ChangeIdleAnimation(const std::string& clip);  // of the combat idle, as soon as nothing else plays
};

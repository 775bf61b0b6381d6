#pragma once
#include "battle/figures/animators/FighterAnimator.h"

#include <string>

namespace engine {
class AudioSource;
class ClipPlayer;
}  // namespace engine

// Plays the clips of a model by their names. A clip that the model lacks is over at once.
class SimpleAnimator : public FighterAnimator {
  public:
    // ---- set on each model ----
    engine::Ref<engine::ClipPlayer> Player{};  // none: the first one below this object
    std::string IdleAnimation = "idle", MoveAnimation = "run", HitAnimation = "hit",
                DeathAnimation = "death_1", IdleNonCombatAnimation = "idle_boring", WinAnimation = "win",
                LoseAnimation = "lose";
    std::string StandUpAnimation{};  // empty: the figure stands at once
    std::vector<std::string> AttackAnimations{};
    float IdleSpeed = 1;
    float IdleFade = 0, RunFade = 0, AttackFade = 0;  // seconds
    float AttackSoundDelay = 0;

    const std::string& CurrentIdleAnimation() const;
    // Sets the idle clip for combat. If the figure is taking a hit, the clip begins after it.
    void ChangeIdleAnimation(const std::string& clip);

    bool IsDiePlaying() const override;
    void TakeHit() override;
    void Die(Callback done, bool instant) override;
    void SetEnabled(bool enabled) override;
    void Rise(Callback done, bool instant) override;
    void AnimIdle(bool forceNow) override;
    void AnimIdleNonCombat(bool forceNow) override;
    void AnimWin(Callback done) override;
    void AnimLose(Callback done) override;
    void ModifySpeed_Idle(float factor) override;
    void UpdateIdleMode() override;

    void OnCreated() override;
    void OnStarted() override;

  protected:
    void ShowWalk() override;
    void ShowStand() override;
    void ShowSwing() override;
    void FreezeSwing(bool freeze) override;
    float SwingSoundDelay() const override { return AttackSoundDelay; }
    void LieDead();
    float AnyIdleSpeed() const;  // a random speed near IdleSpeed, so that figures don't move in step

  private:
    void Fade(const std::string& clip, float seconds);  // begins the fade at once
    void PlayThenRest(const std::string& clip, float fade, Callback done);
    const std::string& CasualIdle() const;
    std::vector<engine::ClipPlayer*> IdlePlayers() const;  // the players of the figure and of what it carries
    engine::Routine FadeToIdleAfter(float seconds);
    engine::Routine SwitchOffAfterFrame();

    engine::Ref<engine::AudioSource> _audio{};
    std::string _swingClip{};
    float _attackAnimSpeed = 0;  // the usual speed of a frozen swing; 0: no swing is frozen
    bool _combat = true, _initialized = false, _plays = true;
};

#pragma once
#include "battle/figures/animators/FighterAnimator.h"

class AudioSourceZQ;

// Drives a model whose animations are the states of a controller, by parameters such as State, Attack and
// TakeHit.
class StateMachineAnimator : public FighterAnimator {
  public:
    // ---- set on each model ----
    engine::Ref<engine::Animator> Animator{};  // none: the first one below this object
    float AnimationSpeedRun = 1, AnimationSpeedIdle = 1;

    void InterruptAndIdle() override;
    void TakeHit() override;
    void Die(Callback done, bool instant) override;
    void SetEnabled(bool enabled) override;
    void Rise(Callback done, bool instant) override;

    void OnCreated() override;
    void OnStarted() override;

  protected:
    void ShowWalk() override;
    void ShowStand() override;
    void ShowSwing() override;
    void FreezeSwing(bool freeze) override;

  private:
    void UpdateSpeed();

    engine::Ref<AudioSourceZQ> _audio{};
    bool _frozen = false, _plays = true;
};

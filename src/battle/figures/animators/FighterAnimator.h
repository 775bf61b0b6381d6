#pragma once
#include "battle/figures/animators/HeroAnimator.h"

#include <optional>

// What all fighters do alike, however their models are played: they walk, swing, are pushed, and vanish to
// appear elsewhere. A dead fighter stays down, also at the end of a way.
class FighterAnimator : public HeroAnimator {
  public:
    // ---- set on each model ----
    float AttackSoundTime = 0;  // above 0: the sound comes in the middle of the swing
    // Seconds from the start of the swing. AttackEndTime has no effect.
    float AttackHitTime = 0, AttackEndTime = 0;

    void InterruptAndIdle() override;
    void MeleeAttack(glm::vec3 target, bool playSound, Callback onHit, Callback done,
                     std::function<bool()> confirmed) override;
    void Move(const std::vector<glm::vec3>& destinations, Callback done) override;
    void Knockback(glm::vec3 destination, Callback done) override;
    void Teleport(glm::vec3 destination, Callback done) override;

    void OnFrame() override;
    void OnDisabled() override;

  protected:
    // ---- how the fighter looks and sounds ----
    virtual void ShowWalk() = 0;
    virtual void ShowStand() = 0;
    virtual void ShowSwing() = 0;
    virtual void FreezeSwing(bool freeze) = 0;
    virtual float SwingSoundDelay() const { return 0; }

  private:
    engine::Routine Swing(glm::vec3 target, bool playSound, Callback onHit, Callback done,
                          std::function<bool()> confirmed);
    engine::Routine Appear(glm::vec3 destination, Callback done);
    void TurnTo(glm::vec3 point) const;
    void StopWay();  // stops the fighter where he is; the callback of his way comes in the next frame
    void FinishWay();

    std::vector<glm::vec3> _destinations{};
    int _destinationIndex = -1;  // below 0: the fighter does not walk
    float _runSpeedReal = 0;
    Callback _moveCallback{};
    std::optional<glm::vec3> _appearsAt{};
    engine::RoutineHandle _appearing{}, _swing{};
};

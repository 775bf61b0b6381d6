#pragma once
#include "battle/figures/effects/BaseEffectAttack.h"

class CurveHeight;

// A projectile that flies to its target and strikes there.
class AttackProjectile : public BaseEffectAttack {
  public:
    engine::Ref<engine::Object> ImpactTemplate{};
    engine::Ref<engine::Object> projectileParticle{};  // the visible part of the projectile
    float Speed = 0;                                   // units a second
    float ImpactDistance = 0;                          // units before the target at which the flight ends
    float DamageDelay = 0;                             // seconds from the arrival to the hit
    float SoundFadeIn = 0, SoundFadeOut = 0;           // seconds

    void OnCreated() override;
    void OnFrame() override;

  protected:
    void OnInit() override;
    engine::Routine CamToTarget() override { return ShowSoon(_targetPos); }

  private:
    enum class Flight { Waits, Flies, Over };
    void TakeOff();
    void MakeImpact();
    engine::Routine Hit();
    void FadeSound(float from, float to, float pitch, float seconds);

    glm::vec3 _targetPos{0};
    Flight _flight = Flight::Over;
    engine::Ref<engine::AudioSource> _sound{};
    float _volume = 1, _pitch = 1;  // the authored values of the sound
};

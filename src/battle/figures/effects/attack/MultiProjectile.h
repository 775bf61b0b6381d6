#pragma once
#include "battle/figures/effects/attack/CombinedEffect.h"

#include <vector>

// Projectiles that hang around the attacker and leave one by one for the same target. All hits come with the
// last projectile.
// No asset uses it yet.
class MultiProjectile : public CombinedEffect {
  public:
    std::vector<engine::Ref<engine::Object>> StartPoints{};
    float InitialDelay = 0, FireInterval = 0;  // seconds

    void OnDisabled() override;

  protected:
    void OnInit() override;
    void OnLastInstance() override;
    engine::Routine CamToTarget() override { return ShowSoon(_targetPos); }

  private:
    engine::Routine Play();

    glm::vec3 _targetPos{0};
    std::vector<engine::Ref<BaseEffectAttack>> _instances{};  // the parts that still wait
};

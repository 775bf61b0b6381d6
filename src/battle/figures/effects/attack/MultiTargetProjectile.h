#pragma once
#include "battle/figures/effects/attack/CombinedEffect.h"

#include <vector>

// Projectiles that hit many targets, or the ground around them, in random order. Targets without a projectile
// of their own are struck after ExtraTargetsDamageTime. The effect ends when all have been struck.
class MultiTargetProjectile : public CombinedEffect {
  public:
    std::vector<engine::Ref<engine::Object>> StartPoints{};            // none: each begins where it hits
    float InitialDelay = 0, FireInterval = 0, FireIntervalRandom = 0;  // seconds
    // How far from its target a projectile may hit, in units.
    float TargetDistanceInterval = 0;
    int32_t MaxMainTargets = -1;       // the most projectiles; below 0: one for each target
    float ExtraTargetsDamageTime = 0;  // seconds until targets without a projectile are struck
    bool MainHitOnPositions = false;   // projectiles hit the ground, if MaxMainTargets is above 0
    float MainHitOnPositionsRadius = 0;

  protected:
    void OnInit() override;

  private:
    using Entries = AttackRecord::Entries;

    glm::vec3 Middle() const;
    void AddPlaces(Entries& targets) const;
    engine::Routine FireAt(Entries targets);
    void Fire(size_t number, size_t count, const AttackRecord::Entry& target);
    engine::Routine StrikeOthers(Entries targets);
};

#pragma once
#include "engine/core/Component.h"
#include "engine/core/Object.h"

#include <string>
#include <vector>

// Lets a hero fire one attack effect at all targets, again and again.
class AttackEffectTester : public engine::Component {
  public:
    std::string Attack{};  // the effect's name; empty: the hero waits
    std::string Hero{};    // the model of the attacker and of all targets
    engine::Ref<engine::Object> Attacker{};
    std::vector<engine::Ref<engine::Object>> Targets{};
    float Interval = 1;  // seconds between two attacks
    int32_t Damage = 0;
    bool Critical = false;

    void OnCreated() override;
    void OnStarted() override;

  private:
    void FireAttack();
    void AttackDone();
};

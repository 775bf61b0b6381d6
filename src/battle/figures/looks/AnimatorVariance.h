#pragma once
#include "battle/figures/looks/Variance.h"
#include "engine/core/Object.h"

#include <memory>

class GameHero;
namespace engine {
class Controller;
}

// Set on a weapon that a variance may choose: gives its bearer other attack animations.
// No asset uses it yet.
class AnimatorVariance : public Variance {
  public:
    std::vector<std::string> AttackAnimations{};               // for a model that plays clips
    std::shared_ptr<engine::Controller> AnimatorController{};  // for a model whose animations are states
    engine::Ref<engine::Object> RangeOrigin{}, RangeAttackEffect{};
    float AttackHitTime = 0, AttackEndTime = 0;  // seconds

    void Select(const XXHash& hash) override;
};

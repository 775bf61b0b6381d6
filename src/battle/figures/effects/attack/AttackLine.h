#pragma once
#include "battle/figures/effects/BaseEffectAttack.h"
#include "engine/core/Color.h"

#include <memory>

namespace engine {
class LineRenderer;
class Sound;
}  // namespace engine

// A line from the attacker to his target, which fades after the hits.
class AttackLine : public BaseEffectAttack {
  public:
    engine::Ref<engine::LineRenderer> Line{};
    engine::Color StartColor{}, EndColor{};
    float DamageDelay = 0, FadeDelay = 0, FadeDuration = 0;  // seconds
    engine::Color FadeStartColor{}, FadeEndColor{};
    float DistanceFromTarget = 0;  // units; above 0 the line ends behind the target
    std::shared_ptr<engine::Sound> EffectSound{};
    engine::Ref<engine::Object> TargetSpawnEffect{};

  protected:
    void OnInit() override;
    engine::Routine CamToTarget() override { return ShowSoon(_targetPos); }

  private:
    engine::Routine Play();
    void ShowColors(float part);  // 1: StartColor and EndColor; 0: the faded colors

    glm::vec3 _targetPos{0};
};

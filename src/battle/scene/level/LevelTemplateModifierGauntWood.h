#pragma once
#include "battle/scene/level/LevelTemplateModifierProgress.h"

namespace engine {
class Animator;
}

// A wood that the heroes leave for the next one. The animator gets the number of the next stage as "Stage";
// while it plays, all heroes move with HeroPlaneAnchor.
// No asset uses it yet.
class LevelTemplateModifierGauntWood : public LevelTemplateModifierProgress {
  public:
    engine::Ref<engine::Animator> Animator{};
    engine::Ref<engine::Object> HeroPlaneAnchor{}, LandingDustTemplate{};

    void OnHeroLanding();  // called by clips

    void OnFrame() override;

  protected:
    const engine::Animator* Player() const override { return Animator.Get(); }
    void OnRefreshAsAction(std::string_view value) override;

  private:
    engine::Ref<engine::Object> _heroContainer{};
};

#pragma once
#include "battle/figures/units/HeroHud.h"

namespace engine {
class Animator;
class Label;
class Object;
}  // namespace engine

// Life and power over a hero's head. Low life is shown red, and beats like a heart.
class HeroHudHero : public HeroHud {
  public:
    engine::Ref<engine::Label> Life{}, Power{};
    engine::Ref<engine::Object> Skull{}, CannotTarget{}, Star{};
    engine::Ref<engine::Object> Tip{};         // points from the numbers to the hero
    engine::Ref<engine::Animator> Animator{};  // or none

    void UpdateStats() override;

  protected:
    void DoInit() override;
    void PointUp(bool up) override;

  private:
    void HideAll();
    void ShowLife(int32_t life, int32_t most);
};

#pragma once
#include "engine/core/Component.h"

#include <glm/vec3.hpp>

class GameHero;

// The numbers over a unit. What they are is decided by those who draw them; by itself it shows nothing. Those
// of somebody whose head is above the picture slide down into it.
class HeroHud : public engine::Component {
  public:
    void Init(GameHero& hero);
    virtual void UpdateStats() {}  // the hero's life, power or effects are others

    void OnLateFrame() override;

  protected:
    virtual void DoInit() {}

    engine::Ref<GameHero> _gh{};

  private:
    glm::vec3 PlaceInSight() const;

    glm::vec3 _place{0};  // over the hero's head
};

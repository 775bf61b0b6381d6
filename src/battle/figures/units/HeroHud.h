#pragma once
#include "engine/core/Component.h"

#include <glm/vec3.hpp>

class GameHero;

// The numbers over a unit. Derived classes draw them; this class only keeps their place. If the unit's head
// is above the screen, the numbers slide down into the picture.
class HeroHud : public engine::Component {
  public:
    void Init(GameHero& hero);
    virtual void UpdateStats() {}  // the hero's life, power, cards or crosshair may have changed

    void OnLateFrame() override;

  protected:
    virtual void DoInit() {}

    engine::Ref<GameHero> _gh{};

  private:
    glm::vec3 PlaceInSight() const;

    glm::vec3 _place{0};  // the usual place of the numbers, over the hero's head
};

#pragma once
#include "engine/core/Component.h"

#include <glm/vec3.hpp>

class GameHero;

// The numbers over a unit's head. Derived classes draw them; this class only keeps their place. If the head
// is above the screen or behind a panel at its upper edge, the numbers slide down into the picture.
class HeroHud : public engine::Component {
  public:
    void Init(GameHero& hero);
    // True: the numbers go down to the unit's feet, where they cover no unit that stands behind it.
    void Lower(bool isLow) { _isLow = isLow; }
    virtual void UpdateStats() {}  // the hero's life, power, cards or crosshair may have changed

    void OnLateFrame() override;

  protected:
    virtual void DoInit() {}
    virtual void PointUp(bool /*up*/) {}  // true while the whole unit stands above the numbers

    engine::Ref<GameHero> _gh{};

  private:
    glm::vec3 PlaceInSight();

    glm::vec3 _overHead{0}, _atFeet{0};  // both beside the anchor
    bool _isLow = false, _pointsUp = false;
    float _down = 0;  // how much of the way from the head to the feet the numbers have gone, 0 to 1
};

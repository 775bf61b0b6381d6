#pragma once
#include "engine/core/Component.h"

class GameHero;

// The numbers over a unit. What they are is decided by those who draw them; by itself it shows nothing.
class HeroHud : public engine::Component {
  public:
    void Init(GameHero& hero);
    virtual void UpdateStats() {}  // his life, power or effects are others

  protected:
    virtual void DoInit() {}

    engine::Ref<GameHero> _gh{};
};

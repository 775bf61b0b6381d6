#pragma once
#include "engine/core/Color.h"
#include "engine/core/Component.h"

// On an ongoing effect: the ring below the hero has this colour as long as it lasts.
class HeroCircleColor : public engine::Component {
  public:
    engine::Color CircleColor{};

    void OnStarted() override;
};

#pragma once
#include "engine/core/Color.h"
#include "engine/core/Component.h"

// Set on an ongoing effect: the ring below the hero has this colour as long as the effect lasts.
class HeroCircleColor : public engine::Component {
  public:
    engine::Color CircleColor{};

    void OnStarted() override;
};

#pragma once
#include "engine/core/Component.h"

// Moves the glow of cards in a scene without the configuration that does it in the game.
class CardGlowTest : public engine::Component {
  public:
    void OnFrame() override;
};

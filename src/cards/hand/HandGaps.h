#pragma once
#include "engine/ui/Image.h"

// Takes the taps that fall between two cards of the hand, as they would choose a tile that the hand hides.
class HandGaps : public engine::TouchArea {
  public:
    bool IsHit(glm::vec3 world) const override;
};

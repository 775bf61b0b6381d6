#pragma once
#include "engine/ui/Image.h"

// An image whose opacity is a field that clips can move, whatever its colour says.
class GUIImage : public engine::Image {
  public:
    float Alpha = 1;

    void OnLateFrame() override { OverrideAlpha(Alpha); }
};

#pragma once
#include "engine/ui/Image.h"

// An image whose opacity is a field that clips can animate. It replaces the opacity of the colour.
// No asset uses it yet.
class GUIImage : public engine::Image {
  public:
    float Alpha = 1;

    void OnLateFrame() override { OverrideAlpha(Alpha); }
};

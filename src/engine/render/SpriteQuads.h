#pragma once
#include "engine/core/Color.h"
#include "engine/render/QuadBatch.h"

#include <vector>

namespace engine {

class Sprite;

struct SpriteCut {
    float BorderScale = 1;  // units for a pixel of the borders
    bool FillsMiddle = true;
    bool FlipX = false, FlipY = false;
};

// The quads that show a sprite in a rectangle: one, or up to nine if it has borders, or many if it repeats.
// Borders shrink together where there is no room for both.
void CutSprite(std::vector<QuadVertex>& corners, const Sprite& sprite, const Rect& place, Color tint,
               const SpriteCut& cut = {});

}  // namespace engine

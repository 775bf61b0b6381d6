#pragma once

#include "common/Canvas.h"

#include <vector>

class Words;

// How a surface answers light.
struct Material {
    art::Light Tint{0.3f};
    // The mirror-like part of the light and how narrow it is.
    float Gloss = 0.2f;
    float Sharpness = 12;
    // Uneven colour, and the size of its marks along and across.
    float Wear = 0.3f;
    glm::vec2 Grain{14, 14};
    // How much the surface shines by itself, 0 to 1. Its light has the colour `Core` in the middle of the
    // figure and `Tint` at the edge.
    float Glow = 0;
    art::Light Core{1};

    // Leaves the part out of the figure.
    bool Absent = false;

    // What a figure is made of, part by part from the largest: "wood steel none cloth:#A8283A". Further parts
    // are like the last one.
    static std::vector<Material> Find(const Words& words);
};

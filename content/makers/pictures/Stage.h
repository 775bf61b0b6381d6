#pragma once

#include "common/Canvas.h"

class Shapes;

// A picture while it is painted. Places count 512 across, whatever the number of pixels.
struct Stage {
    art::Canvas Paint{};
    const Shapes& Silhouettes;
    std::filesystem::path Cutouts{};  // the folder with the figures that are cut out for paintings
    // Where the light comes from, its colour, and what the unlit side still gets.
    glm::vec2 Light{130, 90};
    art::Light LightColour{1, 0.9f, 0.7f};
    art::Light Shade{0.05f, 0.07f, 0.1f};
    // The colour towards which things fade with their distance.
    art::Light Haze{0.2f, 0.25f, 0.3f};
    uint32_t Seed = 1;

    float Scale() const { return float(Paint.Width) / 512; }
    // The place of a pixel's centre.
    glm::vec2 Place(int x, int y) const { return (glm::vec2(x, y) + 0.5f) / Scale(); }
};

#pragma once

#include "figures/kit/Colour.h"
#include "figures/kit/Model.h"

#include <functional>
#include <vector>

class Rays;

// Light that is painted into the colours of a model: the dark of corners, the shadows of a sun, the glow of
// lamps.
struct BakedLight {
    struct Lamp {
        glm::vec3 At{0};
        Colour Glow{1};
        float Reach = 4;
    };

    float Reach = 0.5f;           // how far away a face still darkens another, in units
    float Strength = 0.8f;        // 0: no dark corners
    Colour Dark = Hex(0x5A4E78);  // the colour of dark corners
    glm::vec3 Sun{0};             // direction towards the sun; zero: no cast shadow
    float SunShade = 0.3f;        // how dark the sun's shadow is: 0 not at all, 1 as `Dark`
    Colour Tone{1};               // the colour of all light but that of lamps
    float Haze = 0.08f;           // the part of a lamp's light that ignores the colour of the surface
    std::vector<Lamp> Lamps;
    bool Ground = false;  // stands on a floor at height 0
    int Samples = 48;
};

void Bake(Model& model, const BakedLight& light);
// One of `count` directions that spread over the half sphere around a normal, most of them near it. `turn`,
// from 0 to 1, rotates the whole set around the normal.
glm::vec3 Spread(glm::vec3 normal, int index, int count, float turn);

#pragma once

#include "common/Canvas.h"
#include "figures/kit/Rays.h"
#include "figures/picture/Picture.h"

#include <functional>

struct Camera {
    glm::vec3 At{0, 3, 8};
    glm::vec3 Target{0, 1, 0};
    float View = 30;  // degrees from top to bottom
};

// The way from a camera's eye through a place of its picture, 0 to 1 across and down.
class Sight {
  public:
    Sight(const Camera& camera, float widthToHeight);
    glm::vec3 Through(float across, float down) const;

  private:
    glm::vec3 _forward{0}, _right{0}, _up{0};
};

// How a scene is lit. Light may exceed 1.
struct Lighting {
    glm::vec3 Key{0.45f, 0.75f, -0.5f};  // direction towards the light
    art::Light KeyTint = art::Light(1.0f, 0.93f, 0.82f) * 1.30f;
    art::Light Sky = art::Light(0.52f, 0.60f, 0.78f) * 0.66f;
    art::Light Floor = art::Light(0.45f, 0.36f, 0.30f) * 0.55f;
    glm::vec3 Rim{-0.6f, 0.4f, 0.8f};
    art::Light RimTint = art::Light(0.7f, 0.85f, 1.0f) * 0.9f;
    float Softness = 0.10f;
    bool Shadows = true;
    bool Game = false;  // lit as in the client, with the shadows of figures on the ground
    Colour Ambient{0.41f, 0.45f, 0.53f};
    Colour Sun{0.74f, 0.666f, 0.548f};
    bool Ground = false;  // a floor at height 0 that takes shadows
    Colour GroundTint = palette::Steel;
    Colour Fog = Colour(0);
    float FogNear = 0, FogFar = 0;  // FogFar 0: none
};

// Draws a scene; where it is empty, `behind` (0 to 1 across and down) shows.
Picture Render(const Rays& scene, const Camera& camera, const Lighting& light, int width, int height,
               int samples, const std::function<Colour(float, float)>& behind);

#pragma once
#include "battle/scene/level/LevelTemplateOption.h"
#include "engine/core/Color.h"

// Light and air of a board.
class LevelTemplateOptionLighting : public LevelTemplateOption {
  public:
    engine::Color AmbientColor{};
    float AmbientIntensity = 1;
    bool Fog = false;
    engine::Color FogColor{};
    float FogNear = 0, FogFar = 0;  // units from the camera

    // Gives these values to the SceneLighting above, which lights the scene until the board is switched off.
    // Without a SceneLighting above, changes the light that the scene has now.
    void SetLighting() const;
};

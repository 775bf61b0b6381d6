#include "battle/scene/level/LevelTemplateOptionLighting.h"

#include "engine/authored/Registry.h"

AUTHORED(LevelTemplateOptionLighting, LevelTemplateOption, AmbientColor, AmbientIntensity, Fog, FogColor,
         FogNear, FogFar);

void LevelTemplateOptionLighting::SetLighting() const {}

/*
 * Copies the authored light and fog to a SceneLighting above the object or, if there is none, to
 * the light now in use.
 */
#include "battle/scene/level/LevelTemplateOptionLighting.h"

#include "engine/authored/Registry.h"
#include "engine/scene/SceneLighting.h"

AUTHORED(LevelTemplateOptionLighting, LevelTemplateOption, AmbientColor, AmbientIntensity, Fog, FogColor,
         FogNear, FogFar);

void LevelTemplateOptionLighting::SetLighting() const {
    auto* lighting = Host().GetAbove<engine::SceneLighting>();
    engine::Atmosphere& air = lighting ? *lighting : engine::SceneLighting::Now();
    air.Ambient = AmbientColor;
    air.AmbientIntensity = AmbientIntensity;
    air.Fog = Fog;
    // Without fog, its old colour and distances stay as they were; just the flag changes.
    if (Fog) {
        air.FogColor = FogColor;
        air.FogNear = FogNear;
        air.FogFar = FogFar;
    }
    if (!lighting) return;
    lighting->SetOn(false);  // switched off and on, this light replaces any other one
    lighting->SetOn(true);
}

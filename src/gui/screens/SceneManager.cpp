#include "gui/screens/SceneManager.h"

#include "engine/authored/Registry.h"
#include "engine/scene/SceneLighting.h"

using Vane::SceneManager;
AUTHORED(SceneManager, Component, ShowHandler, Camera, SetLights, LightColor, LightIntensity);

void SceneManager::Show(bool show) {
    if (Camera) Camera->SetActive(show);
    Host().SetActive(show);
    if (show && SetLights) {
        // Set last, since a SceneLighting of the section has just set its own light.
        engine::Atmosphere& air = engine::SceneLighting::Now();
        air.Ambient = LightColor;
        air.AmbientIntensity = LightIntensity;
    }
    OnShow();
    if (show) ShowHandler.Raise();
}

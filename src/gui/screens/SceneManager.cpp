#include "gui/screens/SceneManager.h"

#include "engine/authored/Registry.h"
#include "engine/scene/SceneLighting.h"

using Vane::SceneManager;
AUTHORED(SceneManager, Component, ShowHandler, Camera, SetLights, LightColor, LightIntensity);

void SceneManager::Show(bool show) {
    if (Camera) Camera->SetActive(show);
    Host().SetActive(show);
    if (show && SetLights) {
        // Last: a SceneLighting of the section has just brought its own.
        engine::Atmosphere& air = engine::SceneLighting::Now();
        air.Ambient = LightColor;
        air.AmbientIntensity = LightIntensity;
    }
    OnShow();
    if (show) ShowHandler.Raise();
}

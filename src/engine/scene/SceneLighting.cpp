/*
 * Copies the atmosphere of the SceneLighting enabled last into the stage, and remembers in
 * `current` which one that was. When that one is switched off, the stage goes back to default
 * values.
 */
#include "engine/scene/SceneLighting.h"

#include "engine/authored/Registry.h"
#include "engine/render/Stage.h"

namespace engine {
namespace {

Ref<SceneLighting> current;

}  // namespace

Atmosphere& SceneLighting::Now() { return Stage::Instance().Air; }

void SceneLighting::OnEnabled() {
    Now() = *this;
    current = this;
}

void SceneLighting::OnDisabled() {
    // If another SceneLighting has taken over already, its light stays.
    if (current && current != this) return;
    Now() = {};
    current = nullptr;
}

void SceneLighting::OnFieldsWritten() {
    // One that is off or has been replaced must not overwrite the light in use.
    if (current == this && IsWorking()) Now() = *this;
}

AUTHORED(SceneLighting, Component, Ambient, AmbientIntensity, Sun, SunIntensity, SunDirection, ShadowStrength,
         GroundHeight, Fog, FogColor, FogNear, FogFar);

}  // namespace engine

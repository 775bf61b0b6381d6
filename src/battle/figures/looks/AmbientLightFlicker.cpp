/*
 * Switches the ambient color and intensity of the scene to the target values for a random time and
 * back again. One timer serves both waits, and _startState tells which change comes next. Flash
 * saves the light it replaces, and Restore puts it back.
 */
#include "battle/figures/looks/AmbientLightFlicker.h"

#include "engine/authored/Registry.h"
#include "engine/core/Clock.h"
#include "engine/data/Random.h"
#include "engine/scene/Camera.h"
#include "engine/scene/SceneLighting.h"
#include "engine/sound/Sound.h"
#include "foundation/sound/AudioUtil.h"
#include "foundation/text/Util.h"

AUTHORED(AmbientLightFlicker, Component, TargetColor, TargetIntensity, InitialDelay, RandomInterval,
         RandomDuration, Sound);

namespace {

float Between(glm::vec2 ends) { return engine::Random::Float(ends.x, ends.y); }

}  // namespace

// InitialDelay counts only before the first flash: with an interval of 2 to 5 and a delay of 10,
// that comes after 12 to 15 seconds.
void AmbientLightFlicker::OnStarted() { _timer = Between(RandomInterval) + InitialDelay; }

void AmbientLightFlicker::OnFrame() {
    _timer -= engine::Clock::Delta();
    if (_timer > 0) return;
    if (_startState) {
        Flash();
    } else {
        Restore();
        _timer = Between(RandomInterval);
    }
}

void AmbientLightFlicker::OnDisabled() {
    if (!_startState) Restore();
}

void AmbientLightFlicker::Flash() {
    engine::Atmosphere& air = engine::SceneLighting::Now();
    // Saved anew at each flash, so a light changed between flashes is the one that returns.
    _origColor = air.Ambient;
    _origIntensity = air.AmbientIntensity;
    air.Ambient = TargetColor;
    air.AmbientIntensity = TargetIntensity;
    _startState = false;
    _timer = Between(RandomDuration);
    const engine::Camera* camera = engine::Camera::Main();
    if (camera && !Sound.empty())
        AudioUtil::PlayClipAt(Util::GetRandomItem(Sound), camera->Host().Transform().Position(), 1);
}

void AmbientLightFlicker::Restore() {
    // Set before the early return below, so the flicker goes on even if the light is left as it
    // is.
    _startState = true;
    engine::Atmosphere& air = engine::SceneLighting::Now();
    if (air.Ambient != TargetColor || air.AmbientIntensity != TargetIntensity)
        return;  // another component has changed the light since
    air.Ambient = _origColor;
    air.AmbientIntensity = _origIntensity;
}

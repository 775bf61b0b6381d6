/*
 * Swaps the main texture of the eyes between open and closed on one countdown in game time. Each
 * swap also draws the length of the phase that follows.
 */
#include "battle/figures/looks/BlinkEyes.h"

#include "engine/authored/Registry.h"
#include "engine/core/Clock.h"
#include "engine/data/Random.h"
#include "engine/render/Texture.h"
#include "engine/scene/MeshRenderer.h"

AUTHORED(BlinkEyes, Component, EyeRenderer, TextureMain, TextureBlink, Interval, IntervalRange, Duration,
         DurationRange);

namespace {

float Around(float seconds, float range) { return seconds + engine::Random::Float(-range, range); }

}  // namespace

void BlinkEyes::OnStarted() { _timer = Around(Interval, IntervalRange); }

void BlinkEyes::OnFrame() {
    // A wait of 0 or less means no blinking, as when Interval and IntervalRange are both 0.
    if (_timer <= 0) return;
    _timer -= engine::Clock::Delta();
    if (_timer > 0) return;
    if (EyeRenderer)
        EyeRenderer->OwnMaterial().SetTexture(engine::Material::MainTexture,
                                              _isBlinking ? TextureMain : TextureBlink);
    // _isBlinking still names the phase that ends here, so it must flip last.
    _timer = _isBlinking ? Around(Interval, IntervalRange) : Around(Duration, DurationRange);
    _isBlinking = !_isBlinking;
}

#include "battle/figures/looks/SpritePulse.h"

#include "engine/authored/Registry.h"
#include "engine/core/Clock.h"
#include "engine/scene/SpriteRenderer.h"

#include <cmath>

AUTHORED(SpritePulse, Component, AlphaCurve, AlphaSpeed, AlphaMod);

void SpritePulse::OnCreated() { _renderer = Host().Get<engine::SpriteRenderer>(); }

void SpritePulse::OnFrame() {
    const double time = engine::Clock::UnscaledTime() * AlphaSpeed;
    const auto part = static_cast<float>(time - std::floor(time));
    if (_renderer) _renderer->Color.A = AlphaCurve.At(part) * AlphaMod;
}

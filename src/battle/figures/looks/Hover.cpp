/*
 * Computes the height afresh from the game time in each frame, so errors don't add up and the
 * object follows its parent.
 */
#include "battle/figures/looks/Hover.h"

#include "engine/authored/Registry.h"
#include "engine/core/Clock.h"

#include <cmath>

AUTHORED(Hover, Component, Amp, Speed, ShadowTransform, ShadowAmp);

void Hover::OnFrame() {
    const auto height = static_cast<float>(std::sin(Speed * engine::Clock::Time()));
    if (const engine::Object* parent = Host().Parent())
        Host().Transform().SetPosition(parent->Transform().Position() + glm::vec3(0, Amp * height, 0));
    // With ShadowAmp 0.1 the scale runs from 1 at the lowest point to 0.8 at the highest.
    if (ShadowTransform) ShadowTransform->Transform().SetLocalScale(1 - ShadowAmp - ShadowAmp * height);
}

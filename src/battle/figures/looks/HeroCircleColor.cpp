/*
 * Makes the hero above refresh his HUD colour as soon as the effect starts.
 */
#include "battle/figures/looks/HeroCircleColor.h"

#include "battle/figures/units/GameHero.h"
#include "engine/authored/Registry.h"

AUTHORED(HeroCircleColor, Component, CircleColor);

void HeroCircleColor::OnStarted() {
    if (auto* hero = Host().GetAbove<GameHero>()) hero->UpdateHudColor(false);
}

#include "battle/figures/units/GameHero.h"
#include "battle/figures/units/HeroHud.h"

// The ring below a hero, the numbers over him, and the crosshair.

void GameHero::SetShowHUD(bool show) {
    if (_showHUD == show) return;
    _showHUD = show;
    UpdateHudColor(false);
}

void GameHero::RefreshStats() {
    if (_heroHud) _heroHud->UpdateStats();
    UpdateHudColor(false);
}

void GameHero::UpdateHudColor(bool) {}

void GameHero::ShowCrosshair(bool) {}

/*
 * Passes one number on to every renderer of a unit, but only in frames where it has changed, so
 * that a clip can animate it cheaply.
 */
#include "battle/figures/looks/ControlBrightness.h"

#include "battle/figures/units/GameUnit.h"
#include "engine/authored/Registry.h"
#include "engine/scene/Renderer.h"

AUTHORED(ControlBrightness, Component, Brightness);

void ControlBrightness::Set(const GameUnit& unit, float brightness) {
    for (auto* renderer : unit.Host().GetAllBelow<engine::Renderer>(engine::Parts::All))
        renderer->SetValue("_Brightness", brightness);
}

void ControlBrightness::OnFrame() {
    // The last value starts at -1, so the first frame applies even the default of 1.
    if (Brightness == _lastBrightness) return;
    _lastBrightness = Brightness;
    if (const auto* unit = Host().Get<GameUnit>()) Set(*unit, Brightness);
}

#include "battle/figures/looks/ToonShaderModifier.h"

#include "engine/authored/Registry.h"
#include "engine/scene/Renderer.h"

AUTHORED(ToonShaderModifier, Component, Brightness);

void ToonShaderModifier::OnFrame() {
    if (Brightness == _brightnessOld) return;
    _brightnessOld = Brightness;
    if (auto* renderer = Host().Get<engine::Renderer>()) renderer->SetValue("_Brightness", Brightness);
}

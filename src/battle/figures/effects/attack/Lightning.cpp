/*
 * Moves the main texture on by mvOffset about every 0.05 seconds, and after Tiles steps starts
 * over with the horizontal scale reversed.
 */
#include "battle/figures/effects/attack/Lightning.h"

#include "engine/authored/Registry.h"
#include "engine/core/Clock.h"
#include "engine/core/Object.h"
#include "engine/scene/Renderer.h"

AUTHORED(Lightning, Component, Tiles, mvOffset);

namespace {

constexpr float ShowsEachFor = 0.05F;

}  // namespace

void Lightning::OnFrame() {
    _mfTimer -= engine::Clock::Delta();
    if (_mfTimer > 0) return;
    _mfTimer = ShowsEachFor;
    auto* renderer = Host().Get<engine::Renderer>();
    if (!renderer || !renderer->SharedMaterial()) return;
    constexpr const char* Sheet = engine::Material::MainTexture;
    engine::Material& material = renderer->OwnMaterial();
    material.SetOffset(Sheet, material.Offset(Sheet) + mvOffset);
    // With 4 tiles and a step of 0.25, the offsets 0.25, 0.5 and 0.75 are shown, and the fourth
    // step returns to 0.
    if (++_currentTile != Tiles) return;
    _currentTile = 0;
    material.SetScale(Sheet, material.Scale(Sheet) * glm::vec2(-1, 1));
    material.SetOffset(Sheet, {0, 0});
}

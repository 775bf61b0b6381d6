/*
 * Places a coloured marker on a tile and hides it again. OnCreated gathers the sprites and notes
 * where MainIndicator rests; Show needs both, and Hide turns the whole object off.
 */
#include "battle/scene/tiles/Indicator.h"

#include "battle/scene/tiles/OverlayTile.h"
#include "battle/scene/tiles/TileManager.h"
#include "engine/authored/Registry.h"
#include "engine/scene/SpriteRenderer.h"

AUTHORED(Indicator, Component, MainIndicator);

namespace {

constexpr int SeenThroughAll = 10;  // a layer that is drawn over trees
constexpr float AboveUnits = 1.5F;

}  // namespace

void Indicator::OnCreated() {
    for (auto* sprite : Host().GetAllBelow<engine::SpriteRenderer>(engine::Parts::All))
        _sprites.emplace_back(*sprite);
    if (MainIndicator) _mainPositionOriginal = MainIndicator->Transform().LocalPosition();
    Hide();
}

void Indicator::Show(OverlayTile& tile, engine::Color color) {
    Host().Transform().SetPosition(tile.Host().Transform().Position());
    for (const auto& sprite : _sprites)
        if (sprite) sprite->Color = color;
    if (MainIndicator) {
        const auto* grid = tile.Host().GetAbove<TileManager>();
        const bool taken = grid && grid->GameUnits().Get(tile.Pos);
        MainIndicator->SetLayer(SeenThroughAll, true);
        // Starts from the noted position instead of the current one, so repeated calls do not push
        // the part higher: with a unit on the tile it sits 1.5 above its rest, otherwise exactly
        // there.
        MainIndicator->Transform().SetLocalPosition(_mainPositionOriginal +
                                                    glm::vec3(0, taken ? AboveUnits : 0, 0));
    }
    Host().SetActive(true);
}

void Indicator::Hide() { Host().SetActive(false); }

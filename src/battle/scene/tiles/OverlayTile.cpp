#include "battle/scene/tiles/OverlayTile.h"

#include "engine/authored/Registry.h"
#include "engine/core/Object.h"
#include "engine/render/Sprite.h"
#include "engine/scene/SpriteRenderer.h"

AUTHORED(OverlayTile, Component);

void OverlayTile::OnCreated() { _renderer = Host().Get<engine::SpriteRenderer>(); }

void OverlayTile::SetBaseLook(SpritePointer sprite, engine::Color color) {
    _baseSprite = std::move(sprite);
    _baseColor = color;
    _baseVisible = IsVisible = true;
    Refresh();
}

void OverlayTile::SetOverlayLook(SpritePointer sprite, engine::Color color) {
    _overlaySprite = std::move(sprite);
    _overlayColor = color;
    _overlayVisible = true;
    Refresh();
}

void OverlayTile::HideOverlay() { _overlayVisible = false; }
void OverlayTile::SetGlow(bool glow) { _glow = glow; }
void OverlayTile::Hide() { IsVisible = false; }
void OverlayTile::Refresh() {}

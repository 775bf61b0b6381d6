/*
 * Merges two looks of a tile, base and overlay, into one sprite renderer. The setters store their
 * part and Refresh works out the picture. Of these methods only SetBaseLook makes IsVisible true,
 * so a tile with just an overlay takes no tap in TileManager::Click.
 */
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
    Host().SetActive(true);
    _baseVisible = IsVisible = true;
    Refresh();
}

void OverlayTile::SetOverlayLook(SpritePointer sprite, engine::Color color) {
    _overlaySprite = std::move(sprite);
    _overlayColor = color;
    _overlayVisible = true;
    Host().SetActive(true);
    Refresh();
}

void OverlayTile::HideOverlay() {
    _overlaySprite = nullptr;
    _overlayColor = engine::Color::Black();
    _overlayVisible = false;
    Host().SetActive(_baseVisible);
    Refresh();
}

void OverlayTile::SetGlow(bool glow) {
    _glow = glow && CanClick;
    Refresh();
}

void OverlayTile::Hide() {
    Host().SetActive(false);
    _baseSprite = nullptr;
    _baseVisible = _overlayVisible = _glow = false;
    Action2 = ClickAction::None;
    Action2Pos.reset();
    Cost = -1;
    IsVisible = false;
    CanClick = true;
}

void OverlayTile::Refresh() {
    if (!_renderer) return;
    // The base picture wins, but the overlay's colour does, so an overlay on a tile with a base
    // picture merely tints it.
    _renderer->Sprite = _baseSprite ? _baseSprite : _overlaySprite;
    _renderer->Color = _overlayVisible ? _overlayColor : _baseColor;
    // The colour was set afresh just above, so the doubling does not add up: alpha 0.4 gives 0.8
    // on each call.
    if (_glow) _renderer->Color.A *= 2;
    _renderer->SetOn(static_cast<bool>(_renderer->Sprite));
}

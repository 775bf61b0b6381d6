#include "battle/scene/tiles/Indicator.h"

#include "battle/scene/tiles/OverlayTile.h"
#include "engine/authored/Registry.h"
#include "engine/scene/SpriteRenderer.h"

AUTHORED(Indicator, Component, MainIndicator);

void Indicator::OnCreated() { Hide(); }
void Indicator::Show(OverlayTile&, engine::Color) { Host().SetActive(true); }
void Indicator::Hide() { Host().SetActive(false); }

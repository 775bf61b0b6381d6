#include "battle/scene/tiles/HoverGUI.h"

#include "battle/figures/units/GameHero.h"
#include "battle/scene/tiles/Indicator.h"
#include "battle/scene/tiles/OverlayTile.h"
#include "engine/authored/Registry.h"
#include "engine/render/Sprite.h"
#include "engine/scene/SpriteRenderer.h"

AUTHORED(HoverGUI, Component, IndicatorArrow, RendererArrow, RendererCrosshair, TileAttackUnitSprite,
         TileAttackSprite, TileAllyUnitColor, TileAttackUnitColor, TileAttackColor, TileAttackTileColor,
         ShowUnitTargetsOnly);

void HoverGUI::OnStarted() {}
void HoverGUI::OnDestroyed() {}

bool HoverGUI::ClickTile(OverlayTile&, bool) { return true; }

void HoverGUI::ShowTargetingForTile(OverlayTile& tile, GameHero&) { CurrentTile = tile; }

void HoverGUI::ShowAreaAroundTile(OverlayTile& tile, int32_t) { CurrentTile = tile; }

void HoverGUI::ClearTargeting() {
    CurrentTile = nullptr;
    _specialRuleCards.clear();
}

int32_t HoverGUI::SpecialRuleCardStatus(int32_t cardID) const {
    const auto rule = _specialRuleCards.find(cardID);
    return rule == _specialRuleCards.end() ? 0 : rule->second ? 1 : -1;
}

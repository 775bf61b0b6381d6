/*
 * Marks the tiles that a move or an aimed card would hit from a tapped tile. ClickTile drops the
 * old marks, fills _shownTiles through ShowTargetingForTile for a move or ShowAreaAroundTile for a
 * card, and returns true when the caller should go on to act. CurrentTile remembers the tile
 * between two taps. MarkerPlace, Marks and SpecialRuleCardStatus read what the last tap left;
 * ClearTargeting empties it, also when the grid's ClearTiles fires.
 */
#include "battle/scene/tiles/HoverGUI.h"

#include "battle/board/BattleBoard.h"
#include "battle/board/BattlePanel.h"
#include "battle/figures/units/GameHero.h"
#include "battle/scene/LevelManager.h"
#include "battle/scene/tiles/Indicator.h"
#include "battle/scene/tiles/OverlayTile.h"
#include "engine/authored/Registry.h"
#include "engine/render/Sprite.h"
#include "engine/scene/SpriteRenderer.h"
#include "foundation/sound/SoundConfig.h"
#include "state/cards/ServerCard.h"

#include <algorithm>

AUTHORED(HoverGUI, Component, IndicatorArrow, RendererArrow, RendererCrosshair, TileAttackUnitSprite,
         TileAttackSprite, TileAllyUnitColor, TileAttackUnitColor, TileAttackColor, TileAttackTileColor,
         ShowUnitTargetsOnly);

namespace {

// Cards that work only where few or many others stand around their hero.
struct Rule {
    const char* Code;
    int32_t Distance;
    bool EnemiesOnly;
    bool WantsCompany;  // true: two or more units must stand near; false: none may
    bool ChangesRange;
};
// Row by row: 001 holds if no other living, non-neutral hero is near, 002 if at least two enemies
// are adjacent, 003 if nobody but neutrals is adjacent. Only 001 changes the range.
constexpr Rule Rules[]{
    {"001", 2, false, false, true}, {"002", 1, true, true, false}, {"003", 1, false, false, false}};

// A unit that covers several tiles counts for each of them.
bool Holds(const Rule& rule, const UnitMap& units, const Coordinate& pos, const GameHero& hero) {
    int32_t count = 0;
    for (const auto& [tile, unit] : units) {
        const auto* other = dynamic_cast<const GameHero*>(unit.Get());
        if (!other || other == &hero || other->Life() <= 0 || other->Types.contains("chest")) continue;
        const bool concerns = rule.EnemiesOnly ? other->IsEnemy() : !other->IsNeutral();
        // Distance merely chooses the test: 2 takes IsNearby, 1 takes IsAdjacent. Both measure to
        // the unit's Pos(), not to the map's key, so an adjacent enemy on two tiles adds 2 and
        // satisfies 002 alone.
        const bool isNear = rule.Distance > 1 ? pos.IsNearby(other->Pos()) : pos.IsAdjacent(other->Pos());
        if (concerns && isNear) ++count;
    }
    return rule.WantsCompany ? count > 1 : count == 0;
}

}  // namespace

void HoverGUI::OnStarted() {
    if (auto* grid = Host().GetAbove<TileManager>()) grid->ClearTiles.Add(this, &HoverGUI::ClearTargeting);
}

TileManager& HoverGUI::Grid() const { return *Host().GetAbove<TileManager>(); }

// ---- taps -------------------------------------------------------------------------------------------------

bool HoverGUI::ClickTile(OverlayTile& tile) {
    using Action = OverlayTile::ClickAction;
    const bool moves = tile.Action2 == Action::Move;
    GameHero* hero = GameUnit::SelectedHero();
    // Must be read before ClearTargeting, which sets CurrentTile to null; afterwards a second tap
    // would look like a first one.
    const bool again = CurrentTile == &tile;
    ClearTargeting();
    // True lets the caller act: on a second tap, and for tiles with nothing to preview, such as
    // one with a Melee or Ranged action.
    if (again || !hero || !tile.IsVisible || (!moves && tile.Action2 != Action::TargetTile)) return true;

    TileManager& grid = Grid();
    if (moves) {
        grid.SetGridState(TileManager::TileGridState::HeroMoving);
        ShowTargetingForTile(tile, *hero);
    } else {
        grid.SetGridState(TileManager::TileGridState::HeroTargetingTile);
        ShowAreaAroundTile(tile, TargetTileRadius);
    }
    const bool burns = moves && LevelManager::Instance && LevelManager::Instance->Burns(tile.Pos);
    if (IndicatorArrow)
        IndicatorArrow->Show(tile, moves && !burns ? engine::Color::White() : engine::Color{1, 0, 0, 1});
    using enum BattlePanel::ToastKind;
    if (burns)
        BattlePanel::Instance().ShowToast(
            {.Kind = Card,
             .Title = "Burning ground\n<size=-30>end the turn here and you take damage",
             .Seconds = 3});
    else if (moves)
        BattlePanel::Instance().HideToast(Card);
    if (RendererArrow) RendererArrow->SetOn(moves);
    if (RendererCrosshair) RendererCrosshair->SetOn(!moves);
    grid.ShowCurrentTargets(*hero);
    SoundConfig::Play(moves ? &SoundConfig::PlaceMoveMarker : &SoundConfig::PlaceAttackMarker);
    return false;
}

// ---- what a move to the tile would change -----------------------------------------------------------------

void HoverGUI::ShowTargetingForTile(OverlayTile& tile, GameHero& hero) {
    // _shownTiles is replaced below without hiding its old overlays, so the old marks have to be
    // cleared first, as ClickTile does.
    CurrentTile = tile;
    TileManager& grid = Grid();
    const int32_t rangeMod = CheckSpecialRules(tile.Pos, hero);
    _shownTiles = grid.Reach.ComputeTargetTiles(hero, tile.Pos, {.RangeMod = rangeMod}, false);
    // A hero without attacks left hits no enemy from there.
    if (hero.AttacksLeft() < 1)
        _shownTiles.RemoveIf([&](const Coordinate& pos, const auto&) {
            const auto* other = dynamic_cast<const GameHero*>(grid.GameUnits().Get(pos).Get());
            return other && other->IsEnemy();
        });
    for (const auto& [pos, target] : _shownTiles) {
        // The hero leaves this tile by moving. Tiles with a unit that cannot be a target, or empty
        // ones under ShowUnitTargetsOnly, get no overlay but stay in _shownTiles.
        if (pos == hero.Pos()) continue;
        const auto* other = dynamic_cast<const GameHero*>(grid.GameUnits().Get(pos).Get());
        if (!other && !ShowUnitTargetsOnly)
            target->SetOverlayLook(TileAttackSprite, TileAttackColor);
        else if (other && other->CanBeTarget())
            target->SetOverlayLook(TileAttackUnitSprite,
                                   other->IsAlly() ? TileAllyUnitColor : TileAttackUnitColor);
    }
    BattlePanel::Instance().UpdateSelectInfo(false);
}

// Returns what cards would add to the hero's range on that tile.
int32_t HoverGUI::CheckSpecialRules(const Coordinate& pos, const GameHero& hero) {
    _specialRuleCards.clear();
    int32_t rangeMod = 0;
    for (const auto& card : BattleBoard::Instance().CardsInPlay()) {
        if (card->InPlayTargetID != hero.HeroID) continue;
        for (const Rule& rule : Rules) {
            if (!card->PlaySpecialRules.contains(rule.Code)) continue;
            const bool holds = Holds(rule, Grid().GameUnits(), pos, hero);
            _specialRuleCards[card->CardID] = holds;
            // Only a change counts. An inactive card whose rule holds on the new tile adds 1, an
            // active one whose rule fails there takes 1 away; otherwise the card's state stays as
            // it is and adds nothing.
            if (rule.ChangesRange && holds == card->Inactive) rangeMod += holds ? 1 : -1;
        }
    }
    return rangeMod;
}

void HoverGUI::ShowAreaAroundTile(OverlayTile& tile, int32_t radius) {
    CurrentTile = tile;
    if (radius < 1) return;
    const TileManager& grid = Grid();
    _shownTiles.Clear();
    // A square, corners included: radius 1 covers 3 x 3 tiles, radius 2 covers 5 x 5, less the
    // tiles skipped below.
    for (int32_t y = tile.Pos.Y - radius; y <= tile.Pos.Y + radius; ++y)
        for (int32_t x = tile.Pos.X - radius; x <= tile.Pos.X + radius; ++x) {
            OverlayTile* hit = grid.GetTile({x, y});
            const auto* hero = dynamic_cast<const GameHero*>(grid.GameUnits().Get({x, y}).Get());
            if (!hit || (SparesFriends && hero && hero->IsAlly()) || grid.Obstacles().Get({x, y})) continue;
            hit->SetOverlayLook(TileAttackSprite, TileAttackTileColor);
            _shownTiles.Set(hit->Pos, *hit);
        }
}

void HoverGUI::ClearTargeting() {
    CurrentTile = nullptr;
    _specialRuleCards.clear();
    if (IndicatorArrow) IndicatorArrow->Hide();
    // Hide before clearing, since _shownTiles is the only record here of which tiles carry an
    // overlay.
    for (const auto& [pos, tile] : _shownTiles)
        if (tile) tile->HideOverlay();
    _shownTiles.Clear();
}

glm::vec3 HoverGUI::MarkerPlace() const {
    // With neither renderer set, the tile itself gives the place, so CurrentTile must not be null
    // then.
    const auto& sign = RendererArrow && RendererArrow->IsOn() ? RendererArrow : RendererCrosshair;
    return (sign ? sign->Host() : CurrentTile->Host()).Transform().Position();
}

bool HoverGUI::Marks(const GameHero& hero) const {
    const UnitMap& units = Grid().GameUnits();
    return hero.CanBeTarget() && std::ranges::any_of(_shownTiles, [&](const auto& shown) {
               return units.Get(shown.first).Get() == &hero;
           });
}

int32_t HoverGUI::SpecialRuleCardStatus(int32_t cardID) const {
    // ClearTargeting empties the map and only a move fills it, so while a card is aimed each
    // status is 0.
    const auto rule = _specialRuleCards.find(cardID);
    return rule == _specialRuleCards.end() ? 0 : rule->second ? 1 : -1;
}

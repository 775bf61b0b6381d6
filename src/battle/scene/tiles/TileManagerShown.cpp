/*
 * Decides which tiles light up for movement, attacks and cards, and stores the function that taps
 * on them will call. Functions that take `clicked` start with Begin, which replaces that function
 * and clears the last display; after that they choose tiles through Reach or the hero's paths and
 * pass them to Show. Show collects the tiles in _shownTiles, and HideAllTiles later hides exactly
 * those. The attack and card displays also replace the hand with a message, which HideTiles
 * undoes.
 */
#include "battle/board/BattlePanel.h"
#include "battle/figures/units/GameHero.h"
#include "battle/scene/LevelManager.h"
#include "battle/scene/tiles/HoverGUI.h"
#include "battle/scene/tiles/OverlayTile.h"
#include "battle/scene/tiles/TileManager.h"
#include "engine/core/Log.h"
#include "state/cards/ServerCard.h"
#include "state/player/GameOptions.h"

#include <fmt/format.h>

#include <algorithm>

// Shows tiles, and keeps the function that taps on them call.

namespace {

constexpr const char* BringsSomebody = "room";  // the special rule of cards that need a free tile

// Tells the player what to do, or why he can do nothing.
void ShowMessage(bool hasTargets, std::string text, const char* gesture, const std::string& none) {
    // The gesture line is added only if the options are loaded and a long press is set to attack.
    // Without targets `text` is dropped together with its gesture, and the player reads the reason
    // and how to take the card back.
    const bool isLong = GameOptions::Instance && GameOptions::Instance->Longpress == LongpressOption::Attack;
    if (isLong) text += "\n<size=-30>" + std::string(gesture);
    const char* wayBack = "\n<size=-30>tap to take the card back";
    BattlePanel::Instance().HidePlayerCards(hasTargets ? text : none + wayBack);
}

void ShowHeroMessage(bool hasTargets, const std::string& none) {
    ShowMessage(hasTargets, "Select Target", "with Long press", none);
}

// An empty reason leaves just the first line, without an empty small line below it.
std::string NoTargets(const std::string& reason) {
    return "No targets in range" + (reason.empty() ? "" : "\n<size=-30>" + reason + "</size>");
}

// The message if all targets stand too near, too far or behind something.
std::string NoneInRange(const GameHero& hero, const TileManager::Aim& aim) {
    // With a range of 4 and a RangeMod of 1 the text reads "must be 2 to 5 tiles away and in
    // sight". A range of 2 or less gives "must be 2 tiles away". If neither range nor sight is
    // checked, `where` stays empty and no reason is added.
    const int32_t range = hero.Range() + aim.RangeMod;
    std::string where;
    if (aim.CheckRange)
        where = range > 2 ? fmt::format("must be 2 to {} tiles away", range) : "must be 2 tiles away";
    if (aim.IgnoreObstaclesMod < 1) where += where.empty() ? "must be in sight" : " and in sight";
    return NoTargets(where);
}

}  // namespace

// ---- state ------------------------------------------------------------------------------------------------

void TileManager::SetGridState(TileGridState state) {
    // The units are unmarked only when the state really leaves HeroMoving; setting HeroMoving
    // again keeps their marks.
    if (_gridState == TileGridState::HeroMoving && state != _gridState) UnmarkUnits(false);
    _gridState = state;
}

void TileManager::UnmarkUnits(bool hideCircles) {
    for (const auto& [tile, unit] : *_gameUnits) {
        if (!unit) continue;
        unit->ShowCrosshair(false);
        unit->UpdateHudColor(hideCircles);
    }
}

// Keeps the grid state, so each caller sets its own if it needs another. The new function is
// stored before ClearTiles is raised, so listeners of that event already run with it in place.
void TileManager::Begin(TileClicked clicked) {
    _clickCallback = std::move(clicked);
    HideAllTiles();
}

// Leaves the grid state and the click function alone, which is why Begin can call it after storing
// a new function. HideTiles is the one that resets those two.
void TileManager::HideAllTiles() {
    for (const auto& [tile, unit] : *_gameUnits)
        if (unit) unit->ShowCrosshair(false);
    for (const auto& tile : _shownTiles)
        if (tile) tile->Hide();
    _shownTiles.clear();
    if (HoverGUI) HoverGUI->TargetTileRadius = 0;
    ClearTiles.Raise();
}

void TileManager::HideTiles() {
    _clickCallback = nullptr;
    // Unmarks the units itself if the hero was moving; the call of UnmarkUnits below covers the
    // other states.
    SetGridState(TileGridState::NoSelected);
    if (HoverGUI) HoverGUI->ClearTargeting();
    UnmarkUnits(false);
    BattlePanel::Instance().ShowPlayerCards();
    HideAllTiles();
}

// ---- what is shown ----------------------------------------------------------------------------------------

void TileManager::ShowMovementAndAttack(GameHero& hero, TileClicked clicked) {
    Begin(std::move(clicked));
    // Has to come before ShowCurrentTargets, which shows targets in the state HeroSelected and in
    // no other.
    SetGridState(TileGridState::HeroSelected);
    ShowMovementTiles(hero, false);
    ShowCurrentTargets(hero);
}

void TileManager::ShowFullMovement(GameHero& hero, TileClicked clicked) {
    Begin(std::move(clicked));
    SetGridState(TileGridState::EnemySelected);
    ShowMovementTiles(hero, true);
}

void TileManager::ShowCurrentTargets(GameHero& hero) {
    // Runs before the early return, so that old crosshairs vanish even if the hero can no longer
    // attack or the state shows no targets.
    UnmarkUnits(_gridState == TileGridState::HeroTargetingTile || _gridState == TileGridState::HeroMoving);
    if (!hero.CanAttack() || _gridState != TileGridState::HeroSelected) return;
    // Ranged targets come first on purpose of the result: Show overwrites Action2, so a tile that
    // is in both lists ends up with the melee action.
    ShowRangedTiles(hero, {}, nullptr);
    ShowAdjacentTiles(hero, Faction::Enemy, true, nullptr);
}

void TileManager::MarkTargetsOf(GameHero& hero, const ServerCard* card) {
    // Changes crosshairs and aim only; the shown tiles and the click function stay, so this can be
    // called while a display is open.
    UnmarkUnits(false);
    if (!card) return;
    for (const auto& target : Reach.GetTargetsOf(hero, *card)) {
        target->ShowCrosshair(true);
        target->ShowAim(card);
    }
}

void TileManager::ShowMeleeAttack(GameHero& hero, TileClicked clicked) {
    Begin(std::move(clicked));
    SetGridState(TileGridState::HeroTargetingMelee);
    const bool none = hero.CanAttack() && ShowAdjacentTiles(hero, Faction::Enemy, true, nullptr) == 0;
    ShowHeroMessage(!none, "No adjacent targets");
}

void TileManager::ShowRangedAttack(GameHero& hero, const Aim& aim, TileClicked clicked) {
    Begin(std::move(clicked));
    SetGridState(TileGridState::HeroTargetingRange);
    const bool none = hero.CanAttack() && ShowRangedTiles(hero, aim, nullptr) == 0;
    // Hidden targets are looked for only after none was found. If there are some, blocked sight is
    // the reason given; otherwise the text names the distance and sight that the aim asks for.
    ShowHeroMessage(!none, none && Reach.HasHiddenTargets(hero, aim) ? NoTargets(HeroReach::SightBlocked)
                                                                     : NoneInRange(hero, aim));
}

void TileManager::ShowCardTargetHero(GameHero& hero, const ServerCard& card, bool adjacentOnly,
                                     const Aim& aim, TileClicked clicked) {
    Begin(std::move(clicked));
    const bool isAttack = card.Attack != ServerCard::AttackType::No;
    // Friends and enemies are both offered here, and ShowAdjacentTiles drops those for whom the
    // card gives a reason against it.
    if (adjacentOnly)
        return ShowHeroMessage(ShowAdjacentTiles(hero, Faction::All, isAttack, &card) > 0,
                               "No adjacent targets");
    Aim anywhere = aim;
    // Cards aimed at a hero ignore the distance. The same changed aim goes to WhyNobodyReceives,
    // so that the reason fits the search that found nobody.
    anywhere.CheckRange = false;
    anywhere.IsAttack = isAttack;
    ShowHeroMessage(ShowRangedTiles(hero, anywhere, &card) > 0,
                    NoTargets(Reach.WhyNobodyReceives(hero, card, anywhere)));
}

void TileManager::ShowCardTargetTile(GameHero& hero, const ServerCard& card, const Aim& aim,
                                     int32_t targetRadius, TileClicked clicked) {
    engine::LogInfo("TILEMANAGER: ShowCardTargetTile");
    Begin(std::move(clicked));
    const bool isAttack = card.Attack != ServerCard::AttackType::No;
    Aim atTile = aim;
    atTile.NeedsRoom = card.GetMod(BringsSomebody).has_value();
    // Only attacks are bound to the range, and the effect IgnoreCardRange lifts that too.
    atTile.CheckRange = isAttack && !hero.HasEffect(HeroEffect::IgnoreCardRange);
    ShowMessage(ShowTargetTiles(hero, atTile, targetRadius, !isAttack) > 0, "Select Target Tile",
                "confirm with Long press",
                NoTargets(atTile.NeedsRoom ? "no free tile in sight" : "no tile in sight"));
}

// ---- tiles ------------------------------------------------------------------------------------------------

void TileManager::Show(OverlayTile& tile, OverlayTile::ClickAction action, const SpritePointer& sprite,
                       engine::Color color) {
    tile.SetBaseLook(sprite, color);
    tile.Action2 = action;
    // Tiles are appended without a check for duplicates. Values such as Action2Pos or CanClick are
    // set by the callers after this.
    _shownTiles.emplace_back(tile);
}

int32_t TileManager::ShowAdjacentTiles(GameHero& hero, Faction whom, bool isAttack, const ServerCard* card) {
    int32_t count = 0;
    for (const auto& target : Reach.GetPossibleMeleeTargets(hero, whom, isAttack)) {
        OverlayTile* tile = GetTile(target->Pos());
        // Targets whose position has no tile, or that the card cannot affect, are neither shown
        // nor counted, so a result of 0 leads to the "no targets" message.
        if (!tile || (card && !Reach.WhyNotReceived(*target, hero, *card).empty())) continue;
        Show(*tile, OverlayTile::ClickAction::Melee, nullptr, TileAttackColor);
        target->ShowCrosshair(true);
        ++count;
    }
    return count;
}

int32_t TileManager::ShowRangedTiles(GameHero& hero, const Aim& aim, const ServerCard* card) {
    int32_t count = 0;
    for (const auto& target : Reach.GetPossibleRangedTargets(hero, aim)) {
        if (card && !Reach.WhyNotReceived(*target, hero, *card).empty()) continue;
        // A large target lights up on all its tiles, and each carries the same Action2Pos, so a
        // tap on any of them means the same unit. It still counts as one target.
        for (const Coordinate& pos : Coordinates::GetCoords(target->Pos(), target->Size())) {
            OverlayTile* tile = GetTile(pos);
            if (!tile) continue;
            Show(*tile, OverlayTile::ClickAction::Ranged, nullptr, TileAttackColor);
            tile->Action2Pos = target->TmpPos;
        }
        target->ShowCrosshair(true);
        ++count;
    }
    return count;
}

int32_t TileManager::ShowTargetTiles(GameHero& hero, const Aim& aim, int32_t targetRadius,
                                     bool onlyValidMoveTiles) {
    engine::LogInfo("SHOW TARGET TILES");
    // Must follow Begin, since HideAllTiles sets the radius back to 0.
    if (HoverGUI) {
        HoverGUI->TargetTileRadius = targetRadius;
        HoverGUI->SparesFriends = !onlyValidMoveTiles;
    }
    Tiles targets = Reach.ComputeTargetTiles(hero, {}, aim, onlyValidMoveTiles);
    // Living heroes block a tile for a card that needs room; fallen heroes and units that are not
    // heroes do not.
    if (aim.NeedsRoom)
        targets.RemoveIf([&](const Coordinate& pos, const auto&) {
            const auto* other = dynamic_cast<const GameHero*>(_gameUnits->Get(pos).Get());
            return other && other->Life() > 0;
        });
    for (const auto& [pos, tile] : targets)
        Show(*tile, OverlayTile::ClickAction::TargetTile, TileAttackSprite, TileAttackTileColor);
    return static_cast<int32_t>(targets.size());
}

void TileManager::ShowMovementTiles(GameHero& hero, bool showFullMove) {
    // Paths are computed on first use. If there is still none afterwards, no tile is shown.
    if (!hero.Paths && LevelManager::Instance) LevelManager::Instance->ComputePathfinding(hero);
    if (!hero.Paths) return;
    const bool isLarge = hero.Size() != Coordinate(1, 1);
    const PathData::Nodes nodes =
        isLarge ? hero.Paths->CopyWithExtraSizeNodes(hero.Size()) : hero.Paths->PathNodes;
    for (const auto& [pos, node] : nodes) {
        OverlayTile* tile = GetTile(pos);
        if (!tile) continue;
        // Set before the test for a unit, so occupied tiles also know their cost and path node
        // although they are not shown.
        tile->Cost = node->Cost;
        tile->PathNode = node;
        if (_gameUnits->Get(pos)) continue;
        // Costs are in tenths of a move: with a Move of 3, a cost of 30 is still a walk and 31 is
        // a sprint. For a hero who cannot move, everything counts as a sprint, except in the full
        // view, which ignores what he has already used.
        const bool sprints = node->Cost > hero.Move() * 10 || (!showFullMove && !hero.CanMove());
        const bool burns = LevelManager::Instance && LevelManager::Instance->Burns(pos);
        // Fire wins over sprinting for the colour, while the sprite still shows the sprint. The
        // full view uses one colour for all.
        const engine::Color own = burns ? TileBurningColor : sprints ? TileSprintColor : TileMoveColor;
        Show(*tile, OverlayTile::ClickAction::Move, sprints ? TileSprintSprite : TileMoveSprite,
             showFullMove ? TileMoveColorEnemy : own);
        tile->CanClick = !showFullMove;
        tile->CostsMore = sprints || burns;
    }
}

std::vector<OverlayTile*> TileManager::GetActiveTilesNextToEnemies() const {
    std::vector<Coordinate> enemies;
    for (const auto& [tile, unit] : *_gameUnits) {
        const auto* hero = dynamic_cast<const GameHero*>(unit.Get());
        // Only living enemies count; the cast gives null for empty entries and for units that are
        // not heroes.
        if (hero && hero->IsEnemy() && hero->Life() > 0) enemies.push_back(tile);
    }
    std::vector<OverlayTile*> tiles;
    for (const auto& tile : _shownTiles)
        if (tile && tile->Action2 == OverlayTile::ClickAction::Move && tile->Pos.IsAdjacent(enemies))
            tiles.push_back(tile.Get());
    return tiles;
}

#include "battle/board/BattlePanel.h"
#include "battle/figures/units/GameHero.h"
#include "battle/figures/units/TileIcon.h"
#include "battle/scene/LevelManager.h"
#include "battle/scene/tiles/HoverGUI.h"
#include "battle/scene/tiles/OverlayTile.h"
#include "battle/scene/tiles/PathFinding.h"
#include "net/boxes/NetBoxes.h"
#include "state/heroes/ServerHero.h"
#include "state/player/GameOptions.h"
#include "state/player/GameUserData.h"

#include <fmt/format.h>

#include <algorithm>

// Taps and drags on the board, and what they can lead to.

namespace {

bool LongPressAttacks() {
    return GameOptions::Instance && GameOptions::Instance->Longpress == LongpressOption::Attack;
}

// How much a blow beside somebody is worth.
std::string TellBlow(const GameHero& hero, const GameHero& target) {
    const int32_t damage = hero.DamageMelee(), armor = target.GetStat(Stat::ArmorMelee);
    const int32_t least = ServerHero::GetLeastDamage(hero.GetInitialStat(Stat::DamageMelee), damage, 0);
    const int32_t low = std::max(least - armor, 0), high = std::max(2 * damage - least - armor, 0);
    if (high == 0) return "This blow would not get through the armor.";
    if (low >= target.Life()) return "This blow would fell him.";
    const std::string taken = low == high ? std::to_string(low) : fmt::format("{} to {}", low, high);
    return fmt::format("This blow would take {} of {} life.", taken, target.Life());
}

}  // namespace

bool LevelManager::IsConfirming(bool longClick) { return longClick == LongPressAttacks(); }

// ---- fingers ----------------------------------------------------------------------------------------------

void LevelManager::ClickDown() {
    View.NoteDeed();
    if (IsHitFromShownTile()) {
        const bool hitsFromHere = IsOnCrossHair();
        if (hitsFromHere) SelectHero();
        return TellWhyNot(hitsFromHere ? "Tap again to strike from here"
                                       : "First walk there: tap the tile again");
    }
    const TileManager::Tap tap = TileManager->Click(false);
    if (!tap.Pos) return TapBeside();
    const OverlayTile* previewed = TileManager->HoverGUI ? TileManager->HoverGUI->CurrentTile.Get() : nullptr;
    if (tap.WasAction || (previewed && previewed->Pos == *tap.Pos)) return;
    if (GameUnit* unit = GetGameUnitAtPos(*tap.Pos)) {
        const std::string reason = WhyNotHit(CardBeingPlayed().get(), false);
        TapUnit(*unit);
        TellWhyNot(reason);
    } else if (!tap.VisibleTile) {
        TapBeside();
    }
}

std::string LevelManager::WhyNotHit(const ServerCard* card, bool longClick) const {
    const GameHero* hero = GameUnit::SelectedHero();
    const std::optional<Coordinate> tile = TileManager->GetMousePosition(false);
    const auto* target = tile ? dynamic_cast<const GameHero*>(GetGameUnitAtPos(*tile)) : nullptr;
    const bool strikes = hero && hero->IsAlly() && IsMyTurn() && IsConfirming(longClick);
    return strikes && target ? TileManager->WhyNotHit(*hero, *target, card) : "";
}

bool LevelManager::IsHitFromShownTile() const {
    const HoverGUI* walk = TileManager->HoverGUI.Get();
    if (TileManager->GridState() != TileManager::TileGridState::HeroMoving || !walk || !walk->CurrentTile)
        return false;
    const std::optional<Coordinate> tile = TileManager->GetMousePosition(false);
    const auto* target = tile ? dynamic_cast<const GameHero*>(GetGameUnitAtPos(*tile)) : nullptr;
    return target && target->IsEnemy() && IsConfirming(false) && walk->Marks(*target);
}

void LevelManager::TellWhyNot(const std::string& reason) {
    constexpr float Seconds = 2.5F;
    if (!reason.empty())
        BattlePanel::Instance().ShowToast(
            {.Kind = BattlePanel::ToastKind::Card, .Title = "<size=-20>" + reason, .Seconds = Seconds});
}

void LevelManager::TapUnit(GameUnit& unit) {
    const bool again =
        unit.IsSelected() && TileManager->GridState() != TileManager::TileGridState::HeroMoving;
    unit.Select();
    if (_cardBeingPlayed) StopPlayingCard();
    if (!again) View.ShowReach(BoardView::Reason::HeroChosen);
    if (again && LongPressAttacks()) BattlePanel::Instance().ClickHeroInfo();
}

void LevelManager::TapBeside() {
    if (_cardBeingPlayed) return StopPlayingCard();
    if (!GameOptions::Instance || GameOptions::Instance->HeroAutoselect) {
        if (GameUnit::Selected) GameUnit::Selected->Select();
        return;
    }
    GameUnit::ClearSelection();
    HideTiles();
}

bool LevelManager::ClickDownLong() {
    const bool previewsMove = TileManager->GridState() == TileManager::TileGridState::HeroMoving &&
                              TileManager->HoverGUI->CurrentTile;
    const TileManager::Tap tap = TileManager->Click(true);
    // It has only ended the preview: whom the hero can strike from here shows again.
    if (previewsMove && !TileManager->HoverGUI->CurrentTile && !tap.WasAction) SelectHero();
    auto* hero = tap.Pos ? dynamic_cast<GameHero*>(GetGameUnitAtPos(*tap.Pos)) : nullptr;
    if (!hero || LongPressAttacks()) {
        if (hero && !tap.WasAction) TellWhyNot(WhyNotHit(CardBeingPlayed().get(), true));
        return false;
    }
    BattlePanel::Instance().ClickHeroInfo(hero);
    BattlePanel::Instance().UpdateSelectInfo(true, hero);
    return true;
}

// For a card it counts as the gesture that the player has chosen, for a move as a tap.
void LevelManager::ConfirmTile() {
    const bool aims = TileManager->GridState() == TileManager::TileGridState::HeroTargetingTile;
    TileManager->ClickHovertile(aims && LongPressAttacks());
}

bool LevelManager::IsOnCrossHair() const {
    const OverlayTile* tile = TileManager->GetMouseTilePosition(false);
    return tile && tile->Action2 >= OverlayTile::ClickAction::Melee;
}

GameUnit* LevelManager::GetUnitAtCurrentTile() const {
    const std::optional<Coordinate> pos = TileManager->GetMousePosition(true);
    GameUnit* unit = pos ? GetGameUnitAtPos(*pos) : nullptr;
    if (unit) engine::LogInfo("LONG PRESS ON: " + unit->Name);
    return unit;
}

// ---- the selected hero ------------------------------------------------------------------------------------

void LevelManager::SelectHero() {
    GameHero* hero = GameUnit::SelectedHero();
    if (!hero || hero->IsNeutral()) return HideTiles();
    BattlePanel::Instance().HideToast(BattlePanel::ToastKind::Card);
    if (hero->IsEnemy()) return TileManager->ShowFullMovement(*hero, {});
    TileManager->ShowMovementAndAttack(
        *hero, [this](const Coordinate&, OverlayTile& tile, GameUnit* unit, bool longClick) {
            return MoveOrAttackClicked(tile, unit, longClick);
        });
}

bool LevelManager::MoveOrAttackClicked(const OverlayTile& tile, GameUnit* unit, bool longClick) {
    GameHero* hero = GameUnit::SelectedHero();
    if (!hero) return false;
    if (unit) {
        auto* target = dynamic_cast<GameHero*>(unit);
        return target && AttackClicked(*hero, *target, tile, longClick);
    }
    if (longClick || !tile.PathNode) return false;
    const PathNodePointer destination = tile.PathNode;
    hero->OrderMove(*destination);
    return true;
}

bool LevelManager::AttackClicked(GameHero& hero, GameHero& target, const OverlayTile& tile, bool longClick) {
    using Action = OverlayTile::ClickAction;
    const std::optional<Coordinate> aimed = tile.Action2Pos;
    if (tile.Action2 == Action::TargetTile && !longClick) {
        hero.OrderAttack(AttackType::Range, target, aimed);
        return true;
    }
    const bool melee = tile.Action2 == Action::Melee;
    if (!melee && tile.Action2 != Action::Ranged) return false;
    if (!IsConfirming(longClick) || !target.Crosshair || !target.Crosshair->Host().IsActive()) return false;
    if (melee && hero.DamageMelee() < hero.DamageMissile()) {
        AskForWeakAttack(hero, target, aimed);
        return true;
    }
    hero.OrderAttack(melee ? AttackType::Melee : AttackType::Range, target, aimed);
    if (GameUserData::Instance)
        GameUserData::Instance->IncreaseCounter("hint_lpa", LongPressAttacks() ? 1 : 0);
    return true;
}

void LevelManager::AskForWeakAttack(GameHero& hero, GameHero& target, const std::optional<Coordinate>& tile) {
    NetBoxes::Message question;
    question.Title = "Attack?";
    question.Text =
        "Ranged heroes do reduced damage when attacking in melee.\nAre you sure you wish to attack?\n" +
        TellBlow(hero, target);
    question.HasCancel = question.ClosesByTapBeside = true;
    question.Done = [attacker = engine::Ref(hero), target = engine::Ref(target), tile](bool accepted) {
        // Much may have happened while the player thought.
        if (accepted && attacker && target && attacker->CanAttack() && target->CanBeTarget() &&
            attacker->IsAdjacent(*target))
            attacker->OrderAttack(AttackType::Melee, *target, tile);
    };
    NetBoxes::Instance().ShowMessage(question);
}

// ---- ways and targets -------------------------------------------------------------------------------------

void LevelManager::ComputePathfinding() {
    if (!PathFinding) return;
    PathFinding->ClearBlockedNodes();
    for (const auto& unit : _gameUnits)
        if (unit && unit->BlockMovement())
            PathFinding->SetBlockedNodes(Coordinates::GetCoords(unit->Pos(), unit->Size()), 1);
    for (GameHero* hero : GetHeroes()) {
        hero->Paths = nullptr;
        if (hero->UserID == _game->ActiveUserID) ComputeTargets(*hero);
        if (hero->IsSelected()) ComputePathfinding(*hero);
    }
}

void LevelManager::ComputePathfinding(GameHero& hero) {
    hero.Paths = nullptr;
    if (!PathFinding || hero.Life() < 1) return;
    const bool active = hero.UserID == _game->ActiveUserID;
    if (!active || hero.MovesLeft() >= 1)
        hero.Paths = PathFinding->GetValidMoveNodes(hero, hero.Pos(),
                                                    active ? hero.FullMoveLeft() : hero.FullMove(), false);
    if (active) ComputeTargets(hero);
}

void LevelManager::ComputeTargets(GameHero& hero) {
    hero.TargetsMelee.clear();
    hero.TargetsMissile.clear();
    if (hero.AttacksLeft() < 1) return;
    hero.TargetsMelee = TileManager->GetPossibleMeleeTargets(hero, TileManager::Faction::Enemy, true);
    hero.TargetsMissile = TileManager->GetPossibleRangedTargets(hero, {});
}

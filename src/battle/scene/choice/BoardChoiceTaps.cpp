/*
 * Turns taps and long presses into selections, walks, attacks and card plays. ClickDown and
 * ClickDownLong take the step from Now and pass it on, so the handlers work with the state before
 * the tap even after they have changed it. Taps on tiles go through TileManager::Click, which can
 * call back the handler that SelectHero registered: MoveOrAttackClicked and then AttackClicked
 * give the order to the hero. A setting decides whether a tap or a long press strikes, and
 * IsConfirming is the one place that compares the gesture with it. Reasons for a refused attack
 * are worked out before the selection or the card changes, and shown last.
 */
#include "battle/board/BattlePanel.h"
#include "battle/figures/units/GameHero.h"
#include "battle/scene/LevelManager.h"
#include "battle/scene/tiles/HoverGUI.h"
#include "battle/scene/tiles/OverlayTile.h"
#include "engine/input/Input.h"
#include "engine/scene/Camera.h"
#include "net/boxes/NetBoxes.h"
#include "state/cards/ServerHero.h"
#include "state/player/GameOptions.h"
#include "state/player/GameUserData.h"

#include <fmt/format.h>

#include <algorithm>
#include <functional>
#include <utility>

// Taps on the board, and what they can lead to.

namespace {

// Tells how much damage a melee attack would do.
std::string TellBlow(const GameHero& hero, const GameHero& target) {
    // GetLeastDamage returns at least 1. With this much extra damage it stays above 1, and shows the spread.
    constexpr int32_t Plenty = 100;
    const int32_t damage = hero.DamageMelee(), armor = target.TakenOffNextBlow(Stat::ArmorMelee);
    const int32_t usual = hero.GetInitialStat(Stat::DamageMelee);
    // The extra damage is taken out again, which leaves the distance from the normal to the least
    // blow. With damage 10 and a least value of 108 the spread is 10 + 100 - 108 = 2. With armor 3
    // the highest blow is then 10 + 2 - 3 = 9, and if the least value without extra damage is 8,
    // the text says "5 to 9".
    const int32_t spread = damage + Plenty - ServerHero::GetLeastDamage(usual, damage, Plenty);
    const int32_t low = std::max(ServerHero::GetLeastDamage(usual, damage, 0) - armor, 0);
    const int32_t high = std::max(damage + spread - armor, 0);
    // Even the weakest blow is enough here, so a range of damage would tell the player nothing
    // more.
    if (low >= target.Life()) return "This attack kills the target.";
    const bool mayBeCritical = hero.Crit() > 0;
    if (high == 0)
        return mayBeCritical ? "Only a critical hit does damage: the armor is too strong."
                             : "This attack does no damage: the armor is too strong.";
    const std::string taken = low == high ? std::to_string(low) : fmt::format("{} to {}", low, high);
    return fmt::format("This attack does {} damage{}. The target has {} life.", taken,
                       mayBeCritical ? ", more with a critical hit" : "", target.Life());
}

// The selected hero, if the finger is on his figure.
GameHero* SelectedUnderFinger() {
    GameHero* hero = GameUnit::SelectedHero();
    const engine::Camera* camera = engine::Camera::Main();
    return hero && camera && hero->Cast(camera->ScreenRay(engine::Input::Pointer())) ? hero : nullptr;
}

}  // namespace

bool BoardChoice::LongPressAttacks() {
    return GameOptions::Instance && GameOptions::Instance->Longpress == LongpressOption::Attack;
}

// With the setting off, or without options, a tap confirms (false == false) and a long press does
// not. With it on, the two change places.
bool BoardChoice::IsConfirming(bool longClick) { return longClick == LongPressAttacks(); }

// ---- taps and long presses --------------------------------------------------------------------------------

void BoardChoice::ClickDown() {
    _noted = nullptr;
    const State now = Now();
    switch (now.What) {
        case Step::Free:
        case Step::ConfirmsWalk:
        case Step::AimsCard:
            return TapBoard(now);
        case Step::ReadsCard:
            if (!PlayAtMarked(now, false)) TapBesideCard(now);
            return;
        case Step::Watches:
            return TapBesideCard(now);
        case Step::Discards:
            return PutCardsAway();
        case Step::CastsCard:
            return;
    }
}

void BoardChoice::TapBoard(const State& now) {
    _board.View.NoteDeed();
    // The finger is on an enemy whom the hero could strike after the walk that is shown. If his
    // tile can also be attacked from where the hero stands, the preview ends and a second tap
    // strikes; otherwise the walk has to be confirmed first.
    if (IsHitFrom(now)) {
        const bool hitsFromHere = IsOnCrossHair();
        if (hitsFromHere) SelectHero();
        return TellWhyNot(hitsFromHere ? "Tap again to attack from here"
                                       : "Move there first: tap the tile again");
    }
    const TileManager::Tap tap = _board.TileManager->Click(false);
    if (!tap.Pos) return TapBeside(now);
    const OverlayTile* tappedOnce = TileTappedOnce();
    // Nothing is left to do if the click carried out an action, or if it has just put this tile
    // into the preview to wait for its second tap.
    if (tap.WasAction || (tappedOnce && tappedOnce->Pos == *tap.Pos)) return;
    if (GameUnit* unit = _board.GetGameUnitAtPos(*tap.Pos)) {
        // Has to be read before TapUnit, which changes the selected hero and may put the card
        // away: the reason is about the old hero and the old card.
        const std::string reason = WhyNotHit(now.Card.get(), false);
        TapUnit(*unit, now);
        TellWhyNot(reason);
    } else if (!tap.VisibleTile) {
        TapBeside(now);
    }
}

void BoardChoice::TapUnit(GameUnit& unit, const State& now) {
    // Read before Select, after which the unit would count as selected in any case. During the
    // preview of a walk, a tap on the selected unit does not count as a repeated one.
    const bool again = unit.IsSelected() && now.What != Step::ConfirmsWalk;
    unit.Select();
    // Comes after Select, because PutCardsAway can end in SelectHero, which shows the moves of
    // whoever is selected by then.
    if (now.What == Step::AimsCard) PutCardsAway();
    if (!again) _board.View.ShowReach(BoardView::Reason::HeroChosen);
    if (again && LongPressAttacks()) BattlePanel::Instance().ClickHeroInfo();
}

void BoardChoice::TapBeside(const State& now) {
    if (now.What == Step::AimsCard) return PutCardsAway();
    // With automatic selection, or without options, a tap beside everything selects the current
    // unit again instead of clearing the selection.
    if (!GameOptions::Instance || GameOptions::Instance->HeroAutoselect) {
        if (GameUnit::Selected) GameUnit::Selected->Select();
        return;
    }
    GameUnit::ClearSelection();
    _board.HideTiles();
}

void BoardChoice::TapBesideCard(const State& now) {
    // Worked out while the card is still open; a card that is not ready gives no reason.
    const std::string reason = now.IsReady ? WhyNotHit(now.Card.get(), false) : "";
    const GameHero* player = GameUnit::SelectedHero();
    GameHero* tapped = HeroBelowFinger();
    const bool isPlayable = now.What == Step::ReadsCard ? now.IsReady : player && player->IsAlly();
    PutCardsAway();
    // The selected hero cannot play this card: the tap selects another one.
    if (!isPlayable && tapped && tapped != player && tapped->IsAlly()) TapUnit(*tapped, Now());
    // Has to come last: PutCardsAway can reach SelectHero, which hides toasts of the same kind.
    TellWhyNot(reason);
}

// A long press attacks or opens the info of a hero, as the player has set it. On a tile to which the hero can
// walk it counts as a tap.
bool BoardChoice::ClickDownLong() {
    const State now = Now();
    if (now.What == Step::CastsCard) return false;
    if (LongPressAttacks()) return PressToStrike(now);
    GameHero* hero = HeroBelowFinger();
    // A tap on the selected hero counts for the tile behind him, since it would do nothing to him.
    if (!hero && now.What == Step::Free) hero = SelectedUnderFinger();
    if (!hero) return false;
    BattlePanel::Instance().ClickHeroInfo(hero);
    BattlePanel::Instance().UpdateSelectInfo(true, hero);
    return true;
}

bool BoardChoice::PressToStrike(const State& now) {
    if (now.What == Step::ReadsCard && PlayAtMarked(now, true)) return true;
    // A press on a tile within reach is left to count as a tap, since MoveOrAttackClicked refuses
    // to walk on a long press.
    if (IsOnWay()) return false;
    TileManager::Tap tap;  // stays empty while open cards cover the tiles
    if (now.What == Step::Free || now.What == Step::ConfirmsWalk || now.What == Step::AimsCard)
        tap = _board.TileManager->Click(true);
    if (tap.WasAction) return true;
    // The press has only ended the preview of a walk: marks again whom the hero can strike.
    if (now.What == Step::ConfirmsWalk && !TileTappedOnce()) SelectHero();
    const std::string reason = WhyNotHit(now.Card.get(), true);
    TellWhyNot(reason);
    // The press is used up if it met a visible tile or a reason was shown. Otherwise false lets it
    // count as a tap.
    return tap.VisibleTile || !reason.empty();
}

void BoardChoice::NoteTap() {
    const bool plays = _board.PerformingActions() || _board.Link.SendingActions();
    GameHero* hero = plays && IsMyTurn() ? HeroBelowFinger() : nullptr;
    // Only a living hero of the player's own is noted. A tap elsewhere leaves an earlier note in
    // place; ClickDown and OpenCards drop it.
    if (hero && hero->IsAlly() && hero->Life() > 0) _noted = *hero;
}

void BoardChoice::SelectNoted() {
    const engine::Ref<GameHero> hero = std::exchange(_noted, nullptr);
    // The actions that played since the tap may have killed the hero or ended the turn, so both
    // are tested again.
    if (hero && hero->Life() > 0 && IsMyTurn()) hero->Select();
}

size_t BoardChoice::MeaningOfNextTap(glm::vec2 at) const {
    const State now = Now();
    // A waiting tile for an aimed card matters at any cost, one for a walk only if it costs more.
    // The point must also lie on that same tile.
    const bool costsMore = now.Tile && (now.What == Step::AimsCard || now.Tile->CostsMore) &&
                           now.Tile == _board.TileManager->GetMeantTile(at);
    return costsMore ? std::hash<const void*>()(now.Tile.Get()) : 0;
}

bool BoardChoice::ConfirmsCostlyWalk() const {
    const State now = Now();
    // Now reports ConfirmsWalk only together with a tile, so the tile needs no test of its own.
    return now.What == Step::ConfirmsWalk && now.Tile->CostsMore;
}

// For a card the button counts as the gesture that attacks, for a move as a tap.
void BoardChoice::ConfirmTile() {
    // CardTargetTileClicked accepts only the confirming gesture, so with the setting on the button
    // has to pass true. A walk needs false under either setting.
    _board.TileManager->ClickHovertile(Now().What == Step::AimsCard && LongPressAttacks());
}

// ---- the target of a tap ----------------------------------------------------------------------------------

bool BoardChoice::IsOnWay() const {
    const OverlayTile* tile = _board.TileManager->GetMouseTilePosition(false);
    return tile && tile->IsVisible && tile->Action2 == OverlayTile::ClickAction::Move;
}

GameHero* BoardChoice::HeroBelowFinger() const {
    const std::optional<Coordinate> tile = _board.TileManager->GetMousePosition(false);
    return tile ? dynamic_cast<GameHero*>(_board.GetGameUnitAtPos(*tile)) : nullptr;
}

std::string BoardChoice::WhyNotHit(const ServerCard* card, bool longClick) const {
    const GameHero *hero = GameUnit::SelectedHero(), *target = HeroBelowFinger();
    const bool strikes = hero && hero->IsAlly() && IsMyTurn() && IsConfirming(longClick);
    return strikes && target ? _board.TileManager->Reach.WhyNotHit(*hero, *target, card) : "";
}

bool BoardChoice::IsHitFrom(const State& shownWalk) const {
    if (shownWalk.What != Step::ConfirmsWalk) return false;
    const GameHero* target = HeroBelowFinger();
    return target && target->IsEnemy() && IsConfirming(false) && _board.TileManager->HoverGUI->Marks(*target);
}

bool BoardChoice::IsOnCrossHair() const {
    const OverlayTile* tile = _board.TileManager->GetMouseTilePosition(false);
    // Compares by the order of the enum: every action from Melee onwards counts as a crosshair, so
    // the place of a new value in ClickAction matters here.
    return tile && tile->Action2 >= OverlayTile::ClickAction::Melee;
}

void BoardChoice::TellWhyNot(const std::string& reason) {
    constexpr float Seconds = 2.5F;
    if (!reason.empty())
        BattlePanel::Instance().ShowToast(
            {.Kind = BattlePanel::ToastKind::Card, .Title = "<size=-20>" + reason, .Seconds = Seconds});
}

// ---- the selected hero ------------------------------------------------------------------------------------

void BoardChoice::SelectHero() {
    GameHero* hero = GameUnit::SelectedHero();
    if (!hero || hero->IsNeutral()) return _board.HideTiles();
    BattlePanel::Instance().HideToast(BattlePanel::ToastKind::Card);
    // For an enemy only the movement is shown, without the handler that gives orders.
    if (hero->IsEnemy()) return _board.TileManager->ShowFullMovement(*hero, {});
    _board.TileManager->ShowMovementAndAttack(
        *hero, [this](const Coordinate&, OverlayTile& tile, GameUnit* unit, bool longClick) {
            return MoveOrAttackClicked(tile, unit, longClick);
        });
}

bool BoardChoice::MoveOrAttackClicked(const OverlayTile& tile, GameUnit* unit, bool longClick) {
    GameHero* hero = GameUnit::SelectedHero();
    if (!hero) return false;
    if (unit) {
        auto* target = dynamic_cast<GameHero*>(unit);
        return target && AttackClicked(*hero, *target, tile, longClick);
    }
    if (!tile.PathNode || longClick) return false;
    const PathNodePointer destination = tile.PathNode;
    hero->OrderMove(*destination);
    return true;
}

bool BoardChoice::AttackClicked(GameHero& hero, GameHero& target, const OverlayTile& tile, bool longClick) {
    using Action = OverlayTile::ClickAction;
    const std::optional<Coordinate> aimed = tile.Action2Pos;
    // A tile target takes a plain tap under either setting, and does not ask whether the target is
    // marked.
    if (tile.Action2 == Action::TargetTile && !longClick) {
        hero.OrderAttack(AttackType::Range, target, aimed);
        return true;
    }
    const bool melee = tile.Action2 == Action::Melee;
    if (!melee && tile.Action2 != Action::Ranged) return false;
    if (!IsConfirming(longClick) || !target.IsMarked()) return false;
    // Asks first if the hero strikes harder from afar, for example with melee 2 and missile 4.
    // With equal values he attacks at once. The result is true although no order is given yet,
    // since the question now has the click.
    if (melee && hero.DamageMelee() < hero.DamageMissile()) {
        AskForWeakAttack(hero, target, aimed);
        return true;
    }
    hero.OrderAttack(melee ? AttackType::Melee : AttackType::Range, target, aimed);
    if (GameUserData::Instance)
        GameUserData::Instance->IncreaseCounter("hint_lpa", LongPressAttacks() ? 1 : 0);
    return true;
}

void BoardChoice::AskForWeakAttack(GameHero& hero, GameHero& target, const std::optional<Coordinate>& tile) {
    NetBoxes::Message question;
    question.Title = "Attack?";
    question.Text =
        "Ranged heroes do reduced damage when attacking in melee.\nAre you sure you wish to attack?\n" +
        TellBlow(hero, target);
    question.HasCancel = question.ClosesByTapBeside = true;
    // The answer may come after this method has returned, so the function holds Refs and a copy of
    // the tile, not the reference parameters.
    question.Done = [attacker = engine::Ref(hero), target = engine::Ref(target), tile](bool accepted) {
        // The board may have changed while the question was open.
        if (accepted && attacker && target && attacker->CanAttack() && target->CanBeTarget() &&
            attacker->IsAdjacent(*target))
            attacker->OrderAttack(AttackType::Melee, *target, tile);
    };
    NetBoxes::Instance().ShowMessage(question);
}

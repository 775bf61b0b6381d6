#include "battle/figures/units/GameHero.h"
#include "battle/scene/LevelManager.h"
#include "battle/scene/tiles/HoverGUI.h"
#include "battle/scene/tiles/OverlayTile.h"
#include "state/cards/ServerCard.h"

// What the next tap on a unit would do. BoardChoiceTest compares these answers with what the taps do.

BoardChoice::Deed BoardChoice::DeedOn(const GameHero& unit, bool longClick) const {
    const State now = Now();
    switch (now.What) {
        case Step::Discards:
        case Step::CastsCard:
            return Deed::None;
        case Step::ReadsCard:
        case Step::Watches:
            return DeedBesideCard(unit, now, longClick);
        case Step::Free:
        case Step::ConfirmsWalk:
        case Step::AimsCard:
            break;
    }
    if (longClick && !LongPressAttacks()) return Deed::Inspect;
    const bool isConfirming = IsConfirming(longClick);
    const bool isWalkShown = now.What == Step::ConfirmsWalk;
    // During the preview of a walk, the crosshairs are those of the tile.
    if (isWalkShown && isConfirming && unit.IsEnemy() && _board.TileManager->HoverGUI->Marks(unit))
        return Deed::None;
    if (isConfirming && !isWalkShown && unit.IsMarked())
        return now.What == Step::AimsCard ? Deed::PlayCard : Deed::Strike;
    if (longClick) return Deed::None;
    return unit.IsSelected() && !isWalkShown && LongPressAttacks() ? Deed::Inspect : Deed::Select;
}

// A tap beside the open card only puts it away, unless the player first has to select another hero for it.
BoardChoice::Deed BoardChoice::DeedBesideCard(const GameHero& unit, const State& now, bool longClick) const {
    if (now.IsReady && IsConfirming(longClick)) {
        const bool isForHimself = now.Card->Target == ServerCard::TargetType::Self &&
                                  now.Card->Attack == ServerCard::AttackType::No;
        if (unit.IsMarked() || (isForHimself && unit.IsSelected())) return Deed::PlayCard;
    }
    if (longClick) return LongPressAttacks() ? Deed::None : Deed::Inspect;
    const GameHero* player = GameUnit::SelectedHero();
    const bool isPlayable = now.What == Step::ReadsCard ? now.IsReady : player && player->IsAlly();
    return !isPlayable && !unit.IsSelected() && unit.IsAlly() ? Deed::Select : Deed::None;
}

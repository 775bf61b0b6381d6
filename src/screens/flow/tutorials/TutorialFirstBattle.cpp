#include "screens/flow/tutorials/TutorialFirstBattle.h"

#include "battle/board/BattleBoard.h"
#include "battle/figures/units/GameHero.h"
#include "battle/scene/LevelManager.h"
#include "battle/scene/tiles/HoverGUI.h"
#include "battle/scene/tiles/Indicator.h"
#include "cards/hand/GUICardListPlayerHand.h"
#include "cards/widget/GUICard.h"
#include "engine/authored/Registry.h"
#include "engine/core/Part.h"
#include "engine/ui/Label.h"
#include "gui/follow/GUIFollowTarget.h"
#include "screens/battle/panel/PanelInGame.h"
#include "screens/flow/tutorials/TutorialCardInfo.h"
#include "state/cards/ServerCard.h"
#include "state/cards/ServerHero.h"

#include <algorithm>
#include <utility>

AUTHORED(TutorialFirstBattle, TutorialControllerBattle, HintMoveClickTile, HintMoveClickConfirm,
         HintSelectHero, HintClickCardAttack, HintClickToPlayCard, HintSelectTarget, HintEndTurn,
         HintHeroBaseDamage, HintHeroBaseArmor, TextNoteAttackMode, TextNoteNonAttackCards, TextNoteAttacks,
         TextNoteArmor, HintTargetEndTurn, HintTargetHeroBaseDamage, HintTargetHeroBaseArmor);

namespace {

constexpr int32_t FirstTurnOfDefense = 4;

bool IsDefense(const GUICard& card) { return card.Card && card.Card->Name == "Basic Block"; }
bool IsMeleeAttack(const GUICard& card) {
    return card.Card && card.Card->Attack == ServerCard::AttackType::Melee;
}

// Whether the hero fells the target without a card.
bool FellsByHand(const GameHero& hero, const GameHero& target) {
    const int32_t blow =
        ServerHero::GetLeastDamage(hero.GetInitialStat(Stat::DamageMelee), hero.DamageMelee(), 0);
    return blow - target.ArmorMelee() >= target.Life();
}

bool IsPlayable(GUICard& card, GameHero& hero) {
    std::string message;
    return card.CanPlay(&hero, false, message) && GUICard::WhyInVain(*card.Card, hero).empty();
}

// Skips targets that have just fallen, as the hero still lists them.
GameHero* FirstTarget(const GameHero& hero) {
    for (const auto& target : hero.TargetsMelee)
        if (target && target->Life() > 0) return target.Get();
    return nullptr;
}

// The card that adds most to an attack, and among equals the cheapest.
GUICard* BestInHand(GameHero& hero, bool (*isWanted)(const GUICard&)) {
    auto cards = PanelInGame::Instance->PlayerCardList->GetCards();
    std::erase_if(cards, [&](GUICard* card) { return !isWanted(*card) || !IsPlayable(*card, hero); });
    const auto best = std::ranges::max_element(cards, {}, [](const GUICard* card) {
        return std::pair(card->Card->AttackValue, -card->Card->PowerActual());
    });
    return best == cards.end() ? nullptr : *best;
}

}  // namespace

// ---- finding the next hint --------------------------------------------------------------------------------

void TutorialFirstBattle::DoRefresh() {
    _newState = {};
    GameHero* hero = FirstHero();
    if (!hero || BattleBoard::Instance().PerformingActions()) return;
    const bool isSelected = GameUnit::SelectedHero() == hero;
    if (isSelected && (FindAttack(*hero) || FindMove(*hero))) return;
    if (IsEndTurnReady() && FindEndOfTurn(*hero)) return;
    if (isSelected)
        Find(State::None, "NONE");
    else
        Find(State::SelectHero, "SELECT HERO");
}

void TutorialFirstBattle::Find(State state, const char* logged, GUICard* card) {
    engine::LogInfo(std::string("TUTORIAL: ") + logged);
    _newState = state;
    if (!(std::exchange(_shownFor, _choice) == _choice)) ShowAnew();
    if (card) _targetCard = card;
}

bool TutorialFirstBattle::FindAttack(GameHero& hero) {
    const GameHero* target = FirstTarget(hero);
    if (!target || !hero.CanAttack()) return false;
    switch (_choice.What) {
        case Step::ConfirmsWalk:  // the preview of the walk hides the crosshair
            Find(State::TakeWalkBack, "TAKE WALK BACK");
            return true;
        case Step::ReadsCard:
            Find(State::PlayCardAttack, "PLAY ATTACK CARD", _choice.Open.Get());
            return true;
        case Step::AimsCard: {
            const bool isBlow = _choice.Card->Attack != ServerCard::AttackType::No;
            Find(isBlow ? State::AttackTarget : State::None, isBlow ? "PLAY ATTACK CARD TARGET" : "NONE");
            return true;
        }
        case Step::Free:
            break;
        case Step::CastsCard:
        case Step::Discards:
        case Step::Watches:
            return false;
    }
    GUICard* card = FellsByHand(hero, *target) ? nullptr : BestInHand(hero, IsMeleeAttack);
    if (card)
        Find(State::ClickCardAttack, "CLICK ATTACK CARD", card);
    else
        Find(State::AttackTarget, "PLAY ATTACK CARD TARGET");
    return true;
}

bool TutorialFirstBattle::FindMove(const GameHero& hero) {
    if (FirstTarget(hero) || !hero.CanMove()) return false;
    switch (_choice.What) {
        case Step::ConfirmsWalk:
            Find(State::MoveClickConfirm, "CLICK CONFIRM");
            return true;
        case Step::Free:
        case Step::ReadsCard:
            Find(State::MoveClickTile, "CLICK TILE");
            return true;
        case Step::AimsCard:  // a tap on a tile would take the card back
        case Step::CastsCard:
        case Step::Discards:
        case Step::Watches:
            Find(State::None, "NONE");
            return true;
    }
    return false;
}

bool TutorialFirstBattle::FindEndOfTurn(GameHero& hero) {
    if (_choice.What == Step::AimsCard) return false;  // ending the turn would take the card back
    const bool hasLearned = BattleBoard::Instance().Game()->Turn >= FirstTurnOfDefense;
    GUICard* defense = hasLearned ? BestInHand(hero, IsDefense) : nullptr;
    if (!defense) {
        Find(State::EndTurn, "END TURN");
        return true;
    }
    if (GameUnit::SelectedHero() != &hero) return false;
    GUICard* shown = _choice.Open.Get();
    if (shown && IsDefense(*shown))
        Find(State::PlayDefenseCard, "PLAY DEFENSE CARD", shown);
    else
        Find(State::ClickDefenseCard, "CLICK DEFENSE CARD", defense);
    return true;
}

// ---- showing the hints ------------------------------------------------------------------------------------

void TutorialFirstBattle::ShowState() {
    const Part card = _targetCard ? _targetCard->AnchorTop : Part();
    switch (_currentState.As<State>()) {
        case State::None:
            break;
        case State::MoveClickTile:
            ShowMoveTile();
            break;
        case State::MoveClickConfirm:
            ShowMoveToConfirm();
            break;
        case State::EndTurn:
            ShowEndOfTurn();
            break;
        case State::SelectHero:
            if (GameHero* hero = FirstHero()) AskToSelect(HintSelectHero, *hero, "Tap your hero");
            break;
        case State::TakeWalkBack:
            if (GameHero* hero = FirstHero())
                AskAt(HintSelectHero, *hero, Deed::Select, {.Tap = "Tap your hero to\nattack from here"});
            break;
        case State::ClickCardAttack:
            AskForButton(HintClickCardAttack, card, "Tap attack card");
            if (const GameHero* hero = FirstHero())
                if (const GameHero* target = FirstTarget(*hero)) ShowWithHero(target->Host());
            break;
        case State::PlayCardAttack:
            ShowAttackCard();
            break;
        case State::AttackTarget:
            ShowTarget();
            break;
        case State::ClickDefenseCard:
            AskForButton(HintClickCardAttack, card, "Tap defense card");
            ShowHint(HintHeroBaseArmor, HintTargetHeroBaseArmor);
            ShowHint(TextNoteArmor->Host());
            break;
        case State::PlayDefenseCard:
            ShowSigns();
            AskForButton(HintClickToPlayCard, card);
            ShowHint(TextNoteNonAttackCards, card);
            break;
    }
}

// Defence cards are taught from turn 4 on. Before, this hint mentions them if the player could play one.
void TutorialFirstBattle::ShowEndOfTurn() {
    // With a card open, the hint explains how to play it.
    if (_choice.IsReady && _choice.Open) return AskForButton(HintClickToPlayCard, _choice.Open->AnchorTop);
    GameHero* hero = FirstHero();
    const bool canDefend = hero && BestInHand(*hero, IsDefense);
    AskForButton(HintEndTurn, HintTargetEndTurn,
                 canDefend ? "Play a defense card,\nor end your turn" : "End your turn");
    if (canDefend) OfferChoice(HintEndTurn);
}

// No hint leads to a tile that needs a sprint: the hero would be Unbalanced.
void TutorialFirstBattle::ShowMoveTile() {
    if (_choice.What == Step::ReadsCard) {  // a tap on a tile would play the card, or put it away
        if (_choice.IsReady && _choice.Card->Attack == ServerCard::AttackType::No)
            AskForButton(HintClickToPlayCard, _choice.Open->AnchorTop);
        return;
    }
    const GameHero* hero = FirstHero();
    const auto tiles = LevelManager::Instance->TileManager->GetActiveTilesNextToEnemies();
    const auto nearest = std::ranges::min_element(
        tiles, {}, [](const OverlayTile* tile) { return tile->PathNode ? tile->PathNode->Cost : INT32_MAX; });
    if (!hero || nearest == tiles.end() || IsSprint(*hero, (*nearest)->PathNode)) return;
    engine::LogInfo("MARK TILE " + (*nearest)->Pos.ToString());
    ShowWithHero((*nearest)->Host());
    Ask(HintMoveClickTile, (*nearest)->Host(), [tile = engine::Ref(**nearest)] {
        const bool isWay = tile && tile->IsVisible && tile->Action2 == OverlayTile::ClickAction::Move;
        return isWay ? std::optional(std::string()) : std::nullopt;
    });
}

void TutorialFirstBattle::ShowMoveToConfirm() {
    const HoverGUI* preview = LevelManager::Instance->TileManager->HoverGUI.Get();
    const GameHero* hero = FirstHero();
    if (!hero || !preview || !preview->IndicatorArrow || !_choice.Tile) return;
    const std::string text =
        IsSprint(*hero, _choice.Tile->PathNode) ? "Tap again to sprint" : "Tap again to move";
    Ask(HintMoveClickConfirm, preview->IndicatorArrow->Host(), [text] {
        return BoardChoice::OfBoard().What == Step::ConfirmsWalk ? std::optional(text) : std::nullopt;
    });
}

void TutorialFirstBattle::ShowAttackCard() {
    ShowSigns();
    GameHero* hero = FirstHero();
    if (!hero || !_targetCard || _targetCard->Card->Attack == ServerCard::AttackType::No ||
        !IsPlayable(*_targetCard, *hero))
        return;
    AskForButton(HintClickToPlayCard, _targetCard->AnchorTop);
    ShowHint(HintHeroBaseDamage, HintTargetHeroBaseDamage);
}

void TutorialFirstBattle::ShowTarget() {
    const GameHero* hero = FirstHero();
    GameHero* target = hero ? FirstTarget(*hero) : nullptr;
    if (!target) return;
    const bool isAimed = _choice.What == Step::AimsCard;
    ShowWithHero(target->Host());
    AskAt(HintSelectTarget, *target, isAimed ? Deed::PlayCard : Deed::Strike,
          {.Tap = "Tap crosshair\nto attack target!", .Press = "to attack target!"}, &target->Host());
    if (isAimed) {
        ShowHint(TextNoteAttackMode->Host(),
                 "This card is your attack for this turn. Tap an empty tile to take it back.");
    } else {
        ShowHint(HintHeroBaseDamage, HintTargetHeroBaseDamage);
        ShowHint(TextNoteAttacks->Host());
    }
}

void TutorialFirstBattle::ShowSigns() {
    TutorialCardInfo* signs = CardInfo();
    if (!signs || !_targetCard) return;
    signs->DisableAllHints();
    signs->EnableHint(signs->HintCardAttackDamage);
    signs->EnableHint(signs->HintCardMana);
    signs->ShowTutorialOnCard(*_targetCard);
}

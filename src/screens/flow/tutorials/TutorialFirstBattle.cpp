#include "screens/flow/tutorials/TutorialFirstBattle.h"

#include "battle/figures/units/GameHero.h"
#include "battle/scene/LevelManager.h"
#include "battle/scene/tiles/HoverGUI.h"
#include "battle/scene/tiles/Indicator.h"
#include "cards/hand/GUICardListDisplay.h"
#include "cards/hand/GUICardListPlayerHand.h"
#include "cards/widget/GUICard.h"
#include "engine/authored/Registry.h"
#include "gui/follow/GUIFollowTarget.h"
#include "screens/battle/panel/PanelInGame.h"
#include "screens/flow/tutorials/TutorialCardInfo.h"
#include "state/cards/ServerCard.h"
#include "state/player/GameOptions.h"

#include <algorithm>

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

bool IsPlayable(GUICard& card, GameHero& hero) {
    std::string message;
    return card.CanPlay(&hero, false, message);
}

// Who has just fallen is still listed.
GameHero* FirstTarget(const GameHero& hero) {
    for (const auto& target : hero.TargetsMelee)
        if (target && target->Life() > 0) return target.Get();
    return nullptr;
}

GUICard* PlayableInHand(GameHero& hero, bool (*isWanted)(const GUICard&)) {
    for (GUICard* card : PanelInGame::Instance->PlayerCardList->GetCards())
        if (isWanted(*card) && IsPlayable(*card, hero)) return card;
    return nullptr;
}

}  // namespace

// ---- what is due ------------------------------------------------------------------------------------------

void TutorialFirstBattle::DoRefresh() {
    _newState = {};
    GameHero* hero = FirstHero();
    if (!hero || LevelManager::Instance->PerformingActions()) return;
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
    if (card) _targetCard = card;
}

bool TutorialFirstBattle::FindAttack(GameHero& hero) {
    if (!FirstTarget(hero) || !hero.CanAttack()) return false;
    if (GUICard* shown = CardToCast()) {
        Find(State::PlayCardAttack, "PLAY ATTACK CARD", shown);
        return true;
    }
    if (PanelInGame::Instance->DisplayCard->Visible()) return false;
    GUICard* card = LevelManager::Instance->CardBeingPlayed() ? nullptr : PlayableInHand(hero, IsMeleeAttack);
    if (card)
        Find(State::ClickCardAttack, "CLICK ATTACK CARD", card);
    else
        Find(State::AttackTarget, "PLAY ATTACK CARD TARGET");
    return true;
}

bool TutorialFirstBattle::FindMove(const GameHero& hero) {
    if (FirstTarget(hero) || !hero.CanMove()) return false;
    if (IsMoveToConfirm())
        Find(State::MoveClickConfirm, "CLICK CONFIRM");
    else
        Find(State::MoveClickTile, "CLICK TILE");
    return true;
}

bool TutorialFirstBattle::FindEndOfTurn(GameHero& hero) {
    const bool hasLearned = LevelManager::Instance->Game()->Turn >= FirstTurnOfDefense;
    GUICard* defense = hasLearned ? PlayableInHand(hero, IsDefense) : nullptr;
    if (!defense) {
        Find(State::EndTurn, "END TURN");
        return true;
    }
    if (GameUnit::SelectedHero() != &hero) return false;
    GUICard* shown = CardToCast();
    if (shown && IsDefense(*shown))
        Find(State::PlayDefenseCard, "PLAY DEFENSE CARD", shown);
    else
        Find(State::ClickDefenseCard, "CLICK DEFENSE CARD", defense);
    return true;
}

// Another card has opened in the place of the one that the signs are on.
void TutorialFirstBattle::ForceCardRefresh() {
    if (_currentState == State::PlayCardAttack) _currentState = {};
    Refresh();
}

// ---- what is shown ----------------------------------------------------------------------------------------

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
            ShowHint(HintEndTurn, HintTargetEndTurn);
            break;
        case State::SelectHero:
            if (const GameHero* hero = FirstHero()) ShowHintOnBoard(HintSelectHero, hero->SpeechPosition());
            break;
        case State::ClickCardAttack:
            ShowHint(HintClickCardAttack, card, "Tap attack card");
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
            ShowHint(HintClickCardAttack, card, "Tap defense card");
            ShowHint(HintHeroBaseArmor, HintTargetHeroBaseArmor);
            ShowHint(TextNoteArmor->Host());
            break;
        case State::PlayDefenseCard:
            ShowSigns();
            ShowHint(HintClickToPlayCard, card);
            ShowHint(TextNoteNonAttackCards, card);
            break;
    }
}

void TutorialFirstBattle::ShowMoveTile() {
    const auto tiles = LevelManager::Instance->TileManager->GetActiveTilesNextToEnemies();
    const auto nearest = std::ranges::min_element(
        tiles, {}, [](const OverlayTile* tile) { return tile->PathNode ? tile->PathNode->Cost : INT32_MAX; });
    if (nearest == tiles.end()) return;
    engine::LogInfo("MARK TILE " + (*nearest)->Pos.ToString());
    ShowHintOnBoard(HintMoveClickTile, (*nearest)->Host());
}

void TutorialFirstBattle::ShowMoveToConfirm() {
    const HoverGUI* preview = LevelManager::Instance->TileManager->HoverGUI.Get();
    if (preview && preview->IndicatorArrow) ShowHint(HintMoveClickConfirm, preview->IndicatorArrow->Host());
}

void TutorialFirstBattle::ShowAttackCard() {
    ShowSigns();
    GameHero* hero = FirstHero();
    if (!hero || !_targetCard || _targetCard->Card->Attack == ServerCard::AttackType::No ||
        !IsPlayable(*_targetCard, *hero))
        return;
    ShowHint(HintClickToPlayCard, _targetCard->AnchorTop);
    ShowHint(HintHeroBaseDamage, HintTargetHeroBaseDamage);
}

void TutorialFirstBattle::ShowTarget() {
    const GameHero* hero = FirstHero();
    const GameHero* target = hero ? FirstTarget(*hero) : nullptr;
    if (!target) return;
    const bool byLongPress = GameOptions::Instance->Longpress == LongpressOption::Attack;
    ShowHintOnBoard(HintSelectTarget, target->Host(),
                    byLongPress ? "<smallcaps><b>Long Press</b></smallcaps>\nto attack target!"
                                : "Tap crosshair\nto attack target!");
    if (LevelManager::Instance->CardBeingPlayed()) {
        ShowHint(TextNoteAttackMode->Host(),
                 std::string("The card is up his sleeve. ") +
                     (byLongPress ? "Hold your finger on whom it is meant for, or tap the grass"
                                  : "Tap whom it is meant for, or the grass") +
                     ", if you think better of it.");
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

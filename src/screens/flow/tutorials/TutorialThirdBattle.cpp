#include "screens/flow/tutorials/TutorialThirdBattle.h"

#include "battle/board/BattleBoard.h"
#include "battle/figures/units/GameHero.h"
#include "cards/hand/GUICardListDisplay.h"
#include "cards/widget/GUICard.h"
#include "engine/authored/Registry.h"
#include "foundation/device/VQPlayerPrefs.h"
#include "gui/follow/GUIFollowTarget.h"
#include "screens/battle/panel/PanelInGame.h"
#include "state/battles/ServerGame.h"
#include "state/battles/ServerGameUser.h"
#include "state/campaign/ServerCampaign.h"
#include "state/cards/ServerCard.h"
#include "state/hub/GameManager.h"
#include "state/player/GameOptions.h"

#include <algorithm>
#include <utility>

AUTHORED(TutorialThirdBattle, TutorialControllerBattle, HintSelectEnemy, HintInspectEnemy, HintSelectHero,
         HintClickPotion, HintClickToPlayCard, TextNoteInspecting, TextNotePotion01, TextNotePotion02);

namespace {

constexpr int32_t HealingPotion = 77, PotionsInBattle = 3, LifeOfPotion = 7;
constexpr float SecondsWithHero = 1.5F;

// The unit that has the first card named "Wounded".
GameHero* FindWounded() {
    const auto& cards = BattleBoard::Instance().CardsInPlay();
    const auto wound = std::ranges::find(cards, "Wounded", [](const auto& card) { return card->Name; });
    return wound == cards.end() ? nullptr : BattleBoard::Instance().GetHero((*wound)->InPlayTargetID);
}

GameHero& SelectedOr(GameHero& first) {
    GameHero* selected = GameUnit::SelectedHero();
    return selected && selected->IsAlly() ? *selected : first;
}

bool HasAllPotions() {
    const auto user = BattleBoard::Instance().Game()->CurrentUser();
    return user && user->Consumables.Get("heal") == PotionsInBattle &&
           Quillvane::GameManager::Campaign()->GetCardCount(HealingPotion) > 0;
}

}  // namespace

void TutorialThirdBattle::DoActivate() {
    PanelInGame::Instance->PanelHeroInfo->OnShowScreen.Add(this, [this] { Refresh(); });
    _prefsKey = "tut3b_" + std::to_string(BattleBoard::Instance().Game()->GameID);
    _inspectWasDone = VQPlayerPrefs::GetInt(_prefsKey + "_insp") == 1;
    _targetEnemy = _targetHero = nullptr;
    _enemyWasShown = false;
    _turnOfPotions = -1;
    TutorialControllerBattle::DoActivate();
}

void TutorialThirdBattle::DoDeactivate() {
    PanelInGame::Instance->PanelHeroInfo->OnShowScreen.Remove(this);
    TutorialControllerBattle::DoDeactivate();
}

// ---- finding the next hint --------------------------------------------------------------------------------

void TutorialThirdBattle::DoRefresh() {
    GameHero* hero = FirstHero();
    if (!hero || BattleBoard::Instance().PerformingActions())
        _newState = {};
    else if (!FindPotion(SelectedOr(*hero)))
        FindInspection(*hero);
}

bool TutorialThirdBattle::FindPotion(GameHero& hero) {
    if (hero.Life() >= hero.LifeMax() - LifeOfPotion) return false;
    if (GameUnit::SelectedHero() != &hero) {
        _newState = {};
        return false;
    }
    if (!HasAllPotions()) return false;
    const int32_t turn = BattleBoard::Instance().Game()->Turn;
    if (_turnOfPotions < 0) _turnOfPotions = turn;
    if (_turnOfPotions != turn) {
        _newState = {};
        return false;
    }
    switch (_choice.What) {
        case Step::Free:
        case Step::ConfirmsWalk:
            _newState = State::SelectPotion;
            return true;
        case Step::AimsCard:  // the player chooses the potion's target
            _targetHero = hero;
            _newState = _choice.Card->CardID == HealingPotion ? State::SelectHero : State::None;
            return true;
        case Step::ReadsCard:
            _targetCard = PanelInGame::Instance->DisplayCard->GetCard(HealingPotion);
            if (_targetCard) _newState = State::PlayPotion;
            return !!_targetCard;
        case Step::CastsCard:
            _newState = State::None;
            return true;
        case Step::Discards:
        case Step::Watches:
            return false;
    }
    return false;
}

void TutorialThirdBattle::FindInspection(GameHero& hero) {
    _targetEnemy = FindWounded();
    // With a card open or aimed, a tap on the enemy would play the card or take it back.
    const bool isFree = _choice.What == Step::Free || _choice.What == Step::ConfirmsWalk;
    if (!_targetEnemy || _targetEnemy->Life() <= 0 || !isFree) {
        _newState = {};
        return;
    }
    const bool isSelected = _targetEnemy->IsSelected();
    const bool isInfoOpen = PanelInGame::Instance->PanelHeroInfo->IsVisible();
    if (isInfoOpen && isSelected) {
        _inspectWasDone = true;
        VQPlayerPrefs::SetInt(_prefsKey + "_insp", 1);
        _newState = State::CloseInspect;
    } else if (!_inspectWasDone) {
        engine::LogInfo(isSelected ? "TUTORIAL: INSPECT ENEMY" : "TUTORIAL: SELECT ENEMY");
        _newState = isSelected ? State::InspectEnemy : State::SelectEnemy;
    } else if (_currentState == State::CloseInspect && !isInfoOpen) {
        _targetHero = hero;
        _newState = CanStrikeOrWalk(hero) || HasCardToPlay(hero) ? State::SelectHero : State::None;
    } else if (_currentState == State::SelectHero && _targetHero && _targetHero->IsSelected()) {
        _newState = {};
    }
}

// ---- showing the hints ------------------------------------------------------------------------------------

void TutorialThirdBattle::ShowState() {
    switch (_currentState.As<State>()) {
        case State::None:
        case State::CloseInspect:
            break;
        case State::SelectEnemy:
            ShowHint(TextNoteInspecting->Host());
            ShowEnemy();
            break;
        case State::InspectEnemy:
            ShowHint(TextNoteInspecting->Host());
            ShowInspect();
            break;
        case State::SelectHero:
            if (_targetHero)
                ShowHintOnBoard(HintSelectHero, _targetHero->SpeechPosition(), "Tap " + _targetHero->Name);
            break;
        case State::SelectPotion:
            ShowHint(TextNotePotion01->Host());
            ShowHint(HintClickPotion->Host());
            break;
        case State::PlayPotion:
            if (!_targetCard) break;
            ShowHint(TextNotePotion02, _targetCard->AnchorTop);
            ShowHint(HintClickToPlayCard, _targetCard->AnchorTop);
            break;
    }
}

// The camera moves to the distant enemy only once, after it has shown the player's hero.
void TutorialThirdBattle::ShowEnemy() {
    if (!_targetEnemy) return;
    ShowHint(HintSelectEnemy, _targetEnemy->SpeechPosition());
    if (!std::exchange(_enemyWasShown, true)) StartRoutine(MoveCameraTo(_targetEnemy, SecondsWithHero));
}

void TutorialThirdBattle::ShowInspect() {
    if (!_targetEnemy) return;
    const bool byLongPress = GameOptions::Instance->Longpress == LongpressOption::Inspect;
    ShowHint(HintInspectEnemy, _targetEnemy->SpeechPosition(),
             byLongPress ? "<smallcaps><b>Long Press</b></smallcaps>\nto inspect enemy"
                         : "Tap again to\ninspect enemy");
}

#include "screens/flow/tutorials/TutorialThirdBattle.h"

#include "battle/board/BattleBoard.h"
#include "battle/figures/units/GameHero.h"
#include "battle/scene/LevelManager.h"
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

bool IsBadlyHurt(const GameHero& hero) {
    return hero.Life() > 0 && hero.Life() < hero.LifeMax() - LifeOfPotion;
}

bool HasAllPotions() {
    const auto user = BattleBoard::Instance().Game()->CurrentUser();
    return user && user->Consumables.Get("heal") == PotionsInBattle &&
           Quillvane::GameManager::Campaign()->GetCardCount(HealingPotion) > 0;
}

// Whether `from` can use a healing potion now, and `to` can be reached with it.
bool CanGivePotion(const GameHero& from, const GameHero& to) {
    const auto potion = Quillvane::GameManager::Campaign()->GetCard(HealingPotion, false);
    if (!potion || from.GetStat(Stat::PotionsLeftInTurn) < 1) return false;
    if (!GUICard::WhyNotPlayed(*potion, from).empty()) return false;
    const auto reached = LevelManager::Instance->TileManager->Reach.GetTargetsOf(from, *potion);
    return std::ranges::any_of(reached, [&](const auto& one) { return one == &to; });
}

GameHero* FindGiver(const GameHero& patient) {
    const LevelManager::Heroes heroes = LevelManager::Instance->PlayerHeroes();
    const auto giver =
        std::ranges::find_if(heroes, [&](const GameHero* hero) { return CanGivePotion(*hero, patient); });
    return giver == heroes.end() ? nullptr : *giver;
}

}  // namespace

void TutorialThirdBattle::DoActivate() {
    PanelInGame::Instance->PanelHeroInfo->OnShowScreen.Add(this, [this] { Refresh(); });
    _prefsKey = "tut3b_" + std::to_string(BattleBoard::Instance().Game()->GameID);
    _inspectWasDone = VQPlayerPrefs::GetInt(_prefsKey + "_insp") == 1;
    _targetEnemy = _targetHero = _patient = nullptr;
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
    if (_newState > State::SelectHero) _newState = {};  // FindInspection may keep only its own states
    GameHero* hero = FirstHero();
    if (!hero || BattleBoard::Instance().PerformingActions())
        _newState = {};
    else if (!FindPotion())
        FindInspection(*hero);
}

bool TutorialThirdBattle::FindPotion() {
    GameHero* selected = GameUnit::SelectedHero();
    if (!selected || !selected->IsAlly()) return false;
    if (IsBadlyHurt(*selected)) _patient = *selected;
    if (!_patient || !IsBadlyHurt(*_patient) || !HasAllPotions()) return false;
    const int32_t turn = BattleBoard::Instance().Game()->Turn;
    if (_turnOfPotions < 0) _turnOfPotions = turn;
    const State next = _turnOfPotions == turn ? FindPotionStep(*selected) : State::None;
    _newState = next;
    return next != State::None || _choice.What == Step::CastsCard || _choice.What == Step::AimsCard;
}

TutorialThirdBattle::State TutorialThirdBattle::FindPotionStep(GameHero& selected) {
    const bool canGive = CanGivePotion(selected, *_patient);
    switch (_choice.What) {
        case Step::Free:
        case Step::ConfirmsWalk:
            if (canGive) return State::SelectPotion;
            _targetHero = FindGiver(*_patient);
            return _targetHero ? State::SelectGiver : State::None;
        case Step::AimsCard:
            return _choice.Card->CardID == HealingPotion ? State::GivePotion : State::None;
        case Step::ReadsCard:
            _targetCard = PanelInGame::Instance->DisplayCard->GetCard(HealingPotion);
            return _targetCard && canGive ? State::PlayPotion : State::None;
        case Step::CastsCard:
        case Step::Discards:
        case Step::Watches:
            return State::None;
    }
    return State::None;
}

void TutorialThirdBattle::FindInspection(GameHero& hero) {
    _targetEnemy = FindWounded();
    const bool isFree = _choice.What == Step::Free || _choice.What == Step::ConfirmsWalk;
    if (!_targetEnemy || _targetEnemy->Life() <= 0 || !isFree) {
        _newState = {};
        return;
    }
    const PanelInGame& panel = *PanelInGame::Instance;
    const bool isInfoOpen = panel.PanelHeroInfo->IsVisible();
    const bool isShown = panel.HeroOfInfo ? panel.HeroOfInfo == _targetEnemy : _targetEnemy->IsSelected();
    if (isInfoOpen && isShown) {
        _inspectWasDone = true;
        VQPlayerPrefs::SetInt(_prefsKey + "_insp", 1);
        _newState = State::CloseInspect;
    } else if (!_inspectWasDone) {
        // A tap on an enemy next to the selected hero would strike him: a long press inspects him at once.
        const bool selects = LevelManager::Instance->Choice.DeedOn(*_targetEnemy, false) == Deed::Select;
        engine::LogInfo(selects ? "TUTORIAL: SELECT ENEMY" : "TUTORIAL: INSPECT ENEMY");
        _newState = selects && !_targetEnemy->IsSelected() ? State::SelectEnemy : State::InspectEnemy;
    } else if (_currentState == State::CloseInspect && !isInfoOpen) {
        _targetHero = hero;
        const bool canAct = CanStrikeOrWalk(hero) || HasCardToPlay(hero);
        _newState = canAct && !hero.IsSelected() ? State::SelectHero : State::None;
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
            if (_targetHero) AskHero(*_targetHero, Deed::Select, {.Tap = "Tap " + _targetHero->Name});
            break;
        case State::SelectPotion:
            ShowHint(TextNotePotion01->Host());
            AskForButton(HintClickPotion, HintClickPotion->TargetRect);
            break;
        case State::PlayPotion:
            if (!_targetCard) break;
            ShowHint(TextNotePotion02, _targetCard->AnchorTop);
            AskForButton(HintClickToPlayCard, _targetCard->AnchorTop);
            break;
        case State::SelectGiver:
            if (_targetHero && _patient)
                AskHero(*_targetHero, Deed::Select,
                        {.Tap = "Tap " + _targetHero->Name + "\nto give " + _patient->Name + " a potion"});
            break;
        case State::GivePotion:
            if (_patient)
                AskHero(*_patient, Deed::PlayCard,
                        {.Tap = "Tap " + _patient->Name, .Press = "on " + _patient->Name});
            break;
    }
}

void TutorialThirdBattle::AskHero(GameHero& hero, Deed deed, const Gestures& words) {
    ShowWithHero(hero.SpeechPosition());
    AskAt(HintSelectHero, hero, deed, words);
}

// The camera moves to the distant enemy only once, after it has shown the player's hero.
void TutorialThirdBattle::ShowEnemy() {
    if (!_targetEnemy) return;
    AskAt(HintSelectEnemy, *_targetEnemy, Deed::Select, {.Tap = "Tap this enemy"});
    if (!std::exchange(_enemyWasShown, true)) StartRoutine(MoveCameraTo(_targetEnemy, SecondsWithHero));
}

void TutorialThirdBattle::ShowInspect() {
    if (!_targetEnemy) return;
    AskAt(HintInspectEnemy, *_targetEnemy, Deed::Inspect,
          {.Tap = "Tap again to\ninspect enemy", .Press = "to inspect enemy"});
}

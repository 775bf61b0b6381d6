#include "screens/flow/tutorials/TutorialFourthBattle.h"

#include "battle/board/BattleBoard.h"
#include "battle/figures/animators/HeroAnimator.h"
#include "battle/figures/units/GameHero.h"
#include "battle/scene/LevelManager.h"
#include "battle/scene/tiles/HoverGUI.h"
#include "cards/hand/GUICardListPlayerHand.h"
#include "cards/widget/GUICard.h"
#include "engine/authored/Registry.h"
#include "engine/ui/Canvas.h"
#include "gui/follow/GUIFollowTarget.h"
#include "screens/battle/panel/PanelInGame.h"
#include "screens/battle/story/SpeechBubbleManager.h"
#include "screens/flow/tutorials/TutorialCardInfo.h"
#include "screens/shared/BoardRoom.h"
#include "state/cards/ServerCard.h"

#include <algorithm>

AUTHORED(TutorialFourthBattle, TutorialControllerBattle, MoveCamToHeroDelay, HintSelectNextHero, HintEndTurn,
         TextNoteMoveRanged, HintTargetEndTurn);

namespace {

// Whether a marked enemy is in view.
bool SeesTargets(const engine::Object& screen) {
    const HoverGUI* preview = LevelManager::Instance->TileManager->HoverGUI.Get();
    const glm::vec2 most = screen.Rect()->Size() / 2.F;
    return preview && std::ranges::any_of(BoardRoom::Figures(screen), [&](const BoardRoom::Figure& figure) {
               return figure.Hero->IsEnemy() && preview->Marks(*figure.Hero) &&
                      engine::Rect{-most, most * 2.F}.Contains(figure.Place.Center());
           });
}

// Whether a unit is still dying or speaking.
bool IsStillShown() {
    const auto figures = LevelManager::Instance->Host().GetAllBelow<HeroAnimator>();
    return std::ranges::any_of(figures, &HeroAnimator::IsDiePlaying) ||
           (SpeechBubbleManager::Instance && SpeechBubbleManager::Instance->IsSpeaking());
}

}  // namespace

void TutorialFourthBattle::DoActivate() {
    LevelManager::Instance->PerformingActionsEnd.Add(this, [this] { _moveCamToSelectNext = true; });
    TutorialControllerBattle::DoActivate();
    _hasMovedRanged = false;
}

void TutorialFourthBattle::HideAndReset() {
    _hasMovedRanged = _hasMovedRanged || _currentState == State::MovingRanged;
    Reset();
}

// ---- finding the next hint --------------------------------------------------------------------------------

void TutorialFourthBattle::DoRefresh() {
    _newState = {};
    if (BattleBoard::Instance().PerformingActions()) return;  // no hint shows while actions play
    GameHero* selected = GameUnit::SelectedHero();
    // When the player selects the next hero, the camera also shows whom that hero can attack.
    if (_currentState == State::SelectNext && selected == _targetHero.Get())
        LevelManager::Instance->View.ShowReach(BoardView::Reason::HeroChosen);
    if (_choice.What == Step::ReadsCard) {
        const bool isPotion =
            _choice.Card->MainType == CardMainType::Consumable;  // the third battle explains potions
        Find(isPotion ? State::None : State::PlayCard, isPotion ? "NONE" : "PLAY CARD");
    } else if (_choice.What == Step::AimsCard || _choice.What == Step::CastsCard) {
        Find(State::None, "NONE");  // the player chooses the card's target, or the card is already on its way
    } else if (selected && selected->IsAlly() && selected->Range() >= 1 &&
               _choice.What == Step::ConfirmsWalk) {
        if (SeesTargets(engine::Canvas::Above(Host())->Host())) Find(State::MovingRanged, "MOVING RANGED");
    } else if (selected && (selected->IsEnemy() || !CanStrikeOrWalk(*selected)) && FindNextHero()) {
        Find(State::SelectNext, "Next hero");
    } else if (IsEndTurnReady() && !FindNextHero()) {
        Find(State::EndTurn, "END TURN");
    } else {
        Find(State::None, "NONE");
    }
}

void TutorialFourthBattle::Find(State state, const char* logged) {
    engine::LogInfo(std::string("TUTORIAL: ") + logged);
    _newState = state;
}

bool TutorialFourthBattle::FindNextHero() {
    const LevelManager::Heroes heroes = LevelManager::Instance->PlayerHeroes();
    // Includes heroes who have only joined for this battle, though the turn can end without them.
    const auto next = std::ranges::find_if(heroes, [](GameHero* hero) { return CanStrikeOrWalk(*hero); });
    if (next == heroes.end()) return false;
    _targetHero = **next;
    return true;
}

// ---- showing the hints ------------------------------------------------------------------------------------

// Only a hint that directly follows the actions moves the camera, not one after the player's selection.
void TutorialFourthBattle::OnFrame() {
    TutorialControllerBattle::OnFrame();
    if (!IsToRefresh()) _moveCamToSelectNext = false;
}

void TutorialFourthBattle::ShowState() {
    switch (_currentState.As<State>()) {
        case State::None:
            break;
        case State::MovingRanged:
            if (!_hasMovedRanged) ShowHint(TextNoteMoveRanged->Host());
            break;
        case State::PlayCard:
            ShowCard();
            break;
        case State::SelectNext:
            ShowNextHero();
            break;
        case State::EndTurn:
            AskForButton(HintEndTurn, HintTargetEndTurn, "End your turn");
            break;
    }
}

void TutorialFourthBattle::ShowCard() {
    TutorialCardInfo* signs = CardInfo();
    if (!signs || !_choice.Open) return;
    signs->DisableAllHints();
    signs->EnableHint(signs->HintCardAttackType);
    signs->EnableHint(signs->HintCardColor);
    signs->ShowTutorialOnCard(*_choice.Open);
}

void TutorialFourthBattle::ShowNextHero() {
    if (!_targetHero) return;
    AskAt(HintSelectNextHero, *_targetHero, Deed::Select,
          {.Tap = _targetHero->Name + (HasTarget(*_targetHero) ? " can still attack" : " can still move")});
    GameHero* selected = GameUnit::SelectedHero();
    const bool isBusy = selected && selected->IsAlly() && selected->Life() > 0 &&
                        (HasCardToPlay(*selected) || (selected->CanSprint() && selected->Sprint() > 0));
    if (_moveCamToSelectNext && !isBusy) StartRoutine(GoToNextHero());
}

engine::Routine TutorialFourthBattle::GoToNextHero() {
    co_await engine::Seconds(MoveCamToHeroDelay);
    while (LevelManager::Instance && IsStillShown()) co_await engine::NextFrame();
    // The player may have selected another hero meanwhile.
    if (!(_currentState == State::SelectNext) || !_targetHero || !LevelManager::Instance) co_return;
    _targetHero->Select();
    // Ignores taps for a moment: one meant to select this hero would now do something else.
    engine::Glance::Startle();
    LevelManager::Instance->View.MakeVisible(BoardView::Reason::Lesson,
                                             _targetHero->SpeechPosition().Transform().Position());
}

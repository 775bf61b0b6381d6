#include "screens/flow/tutorials/TutorialSecondBattle.h"

#include "battle/board/BattleBoard.h"
#include "battle/figures/units/GameHero.h"
#include "engine/authored/Registry.h"
#include "gui/follow/GUIFollowTarget.h"

AUTHORED(TutorialSecondBattle, TutorialControllerBattle, HintSelectHero, TextNoteMovement);

void TutorialSecondBattle::DoActivate() {
    _movesWhenTold = 0;
    _isFollowed = false;
    TutorialControllerBattle::DoActivate();
}

void TutorialSecondBattle::DoRefresh() {
    _newState = {};
    GameHero* hero = FirstHero();
    if (!hero || BattleBoard::Instance().PerformingActions()) return;
    _isFollowed = _isFollowed || hero->MovesLeft() < _movesWhenTold;
    if (GameUnit::SelectedHero() != hero) {
        if (CanStrikeOrWalk(*hero) || HasCardToPlay(*hero)) _newState = State::SelectHero;
    } else if (hero->CanSprint()) {
        engine::LogInfo("TUTORIAL: MOVING");
        _newState = State::Moving;
    } else {
        engine::LogInfo("TUTORIAL: NONE");
    }
}

void TutorialSecondBattle::ShowState() {
    GameHero* hero = FirstHero();
    if (_currentState == State::Moving && hero && !_isFollowed) {
        _movesWhenTold = hero->MovesLeft();
        ShowHint(TextNoteMovement->Host());
    }
    if (_currentState == State::SelectHero && hero) AskToSelect(HintSelectHero, *hero, "Tap " + hero->Name);
}

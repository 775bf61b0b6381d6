#include "screens/flow/tutorials/TutorialSecondBattle.h"

#include "battle/figures/units/GameHero.h"
#include "battle/scene/LevelManager.h"
#include "engine/authored/Registry.h"
#include "gui/follow/GUIFollowTarget.h"

AUTHORED(TutorialSecondBattle, TutorialControllerBattle, HintSelectHero, TextNoteMovement);

void TutorialSecondBattle::DoRefresh() {
    _newState = {};
    const GameHero* hero = FirstHero();
    if (!hero || LevelManager::Instance->PerformingActions()) return;
    if (GameUnit::SelectedHero() != hero) {
        _newState = State::SelectHero;
    } else if (hero->CanSprint()) {
        engine::LogInfo("TUTORIAL: MOVING");
        _newState = State::Moving;
    } else {
        engine::LogInfo("TUTORIAL: NONE");
    }
}

void TutorialSecondBattle::ShowState() {
    const GameHero* hero = FirstHero();
    if (_currentState == State::Moving) ShowHint(TextNoteMovement->Host());
    if (_currentState == State::SelectHero && hero) ShowHintOnBoard(HintSelectHero, hero->SpeechPosition());
}

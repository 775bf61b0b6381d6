#include "battle/actions/flow/ActionObjective.h"

#include "battle/actions/reading/ActionTable.h"
#include "battle/board/BattlePanel.h"

BATTLE_ACTION("obj", ActionObjective);

void ActionObjective::DoReadJSON(const engine::Json& element) { _objective = element["txt"].TextOr(""); }

void ActionObjective::OnPerform(bool) {
    Game->Objective = _objective;
    if (_objective.empty()) return ActionCompleted();
    BattlePanel::Instance().ShowToast({.Title = "Objective!", .Text = _objective, .Seconds = 1.5F});
    CallLater(3, &ActionObjective::ActionCompleted);
}

void ActionObjective::OnSkip(bool) {
    Game->Objective = _objective;
    if (State == PerformState::Performing) BattlePanel::Instance().HideToast(BattlePanel::ToastKind::Message);
}

// The objective stays on the screen, also if the player has skipped the message.
void ActionObjective::OnEnded() { BattlePanel::Instance().RefreshGameObjective(); }

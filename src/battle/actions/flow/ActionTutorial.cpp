#include "battle/actions/flow/ActionTutorial.h"

#include "battle/actions/reading/ActionTable.h"
#include "state/upward/GameView.h"

BATTLE_ACTION("tut", ActionTutorial);

void ActionTutorial::DoReadJSON(const engine::Json& element) {
    _tutorial = engine::EnumFromText(element["tutid"].View(), HelpTrigger::NA);
}

void ActionTutorial::OnPerform(bool activeTurn) {
    OnSkip(activeTurn);
    ActionCompleted();
}

void ActionTutorial::OnSkip(bool) {
    if (_tutorial != HelpTrigger::NA) GameView::Instance().RegisterHelpTrigger(_tutorial);
}

/*
 * Passes the action's data to the game first, since the panel is refreshed afterwards, and
 * completes at once.
 */
#include "battle/actions/units/PostActionWaves.h"

#include "battle/actions/reading/ActionTable.h"
#include "battle/board/BattlePanel.h"

POST_ACTION("WV", PostActionWaves);

void PostActionWaves::OnPerform(bool) {
    ParentAction->Game->UpdatePluginWavesData(ActionData);
    BattlePanel::Instance().RefreshPluginWaves();
    ActionCompleted();
}

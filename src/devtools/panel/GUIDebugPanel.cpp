/*
 * Keeps Content's visibility in step with a stored preference, read at creation and again whenever
 * PanelDB reports a logging refresh. The button sends a test action to the battle board.
 */
#include "devtools/panel/GUIDebugPanel.h"

#include "battle/actions/flow/ActionTest.h"
#include "battle/board/BattleBoard.h"
#include "engine/authored/Registry.h"
#include "foundation/device/PanelDB.h"
#include "foundation/device/VQPlayerPrefs.h"

AUTHORED(GUIDebugPanel, Component, Content, ClickKillAll);

void GUIDebugPanel::OnCreated() {
    PanelDB::LoggingRefreshed().Add(this, &GUIDebugPanel::RefreshState);
    RefreshState();
}

// Only a stored 1 shows Content.
void GUIDebugPanel::RefreshState() { Content->SetActive(VQPlayerPrefs::GetInt("y86_IRTo") == 1); }

void GUIDebugPanel::ClickKillAll() {
    BattleBoard::Instance().SendClientActions(*ActionTest::Create("killAll"));
}

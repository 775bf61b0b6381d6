/*
 * Decides which screen comes first and where the way back to the root leads. ShowFirst waits
 * DelayInitial and then shows the result of CurrentDefaultChildScreen, which judges the connection
 * at that moment.
 */
#include "screens/flow/signin/MainGUI.h"

#include "engine/app/Loop.h"
#include "engine/authored/Registry.h"
#include "engine/core/OneOnly.h"
#include "engine/data/Preferences.h"
#include "engine/ui/Label.h"
#include "net/session/VaneNetwork.h"
#include "screens/battle/panel/ScreenOfBattle.h"
#include "screens/flow/signin/PanelNew.h"

AUTHORED(MainGUI, GUIScreen, ServerMessage, DelayInitial, ScreenLoginService, ScreenLoggedIn, ClickNew,
         ClickExisting, ClickQuit);

engine::Ref<MainGUI> MainGUI::Instance;

void MainGUI::OnAwake() { engine::BecomeInstance(*this); }
void MainGUI::OnStart() { StartRoutine(ShowFirst()); }

engine::Routine MainGUI::ShowFirst() {
    co_await engine::RealSeconds(DelayInitial);
    CurrentDefaultChildScreen()->Show();
}

GUIScreen* MainGUI::CurrentDefaultChildScreen() {
    const bool connected =
        VaneNetwork::Instance && VaneNetwork::Instance->Status() == ServerStatus::connected;
    // A missing network counts as not connected. The battle goes before the menu, so a connected
    // player returns to a running battle.
    if (!connected) return ScreenLoginService.Get();
    GUIScreen* battle = ScreenOfBattle();
    return battle ? battle : ScreenLoggedIn.Get();
}

void MainGUI::ClickNew() { PanelNew::Instance->Show(); }

void MainGUI::ClickQuit() {
    // Save comes first, since nothing after Quit can be relied on to run.
    engine::DevicePreferences().Save();
    engine::Quit();
}

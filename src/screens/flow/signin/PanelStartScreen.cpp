/*
 * Waits for the first connection and passes the player on. OnStart subscribes to the status, and
 * OnShow starts the connection a little later; StatusUpdatedHandler then opens PanelReady or
 * PanelUnregistered.
 */
#include "screens/flow/signin/PanelStartScreen.h"

#include "engine/authored/Registry.h"
#include "net/session/VaneNetwork.h"
#include "screens/flow/menu/PanelReady.h"
#include "screens/flow/signin/PanelUnregistered.h"

AUTHORED(PanelStartScreen, GUIScreen);

void PanelStartScreen::OnStart() {
    VaneNetwork::Instance->SubscribeStatusUpdated.Subscribe(
        *this, [this](ServerStatus status, auto&&...) { StatusUpdatedHandler(status); });
}

void PanelStartScreen::OnShow(bool) { CallLater(1, &PanelStartScreen::InitialShow); }

void PanelStartScreen::InitialShow() {
    // If no connection was set up, the handler is called directly, so the player isn't left on
    // this screen.
    if (!VaneNetwork::Instance->SetupInitialConnection()) StatusUpdatedHandler(ServerStatus::disconnected);
}

void PanelStartScreen::StatusUpdatedHandler(ServerStatus status) {
    // The subscription outlasts the visit, so later changes of status are ignored while another
    // screen is active.
    if (!(CurrentActiveScreen() == this)) return;
    if (status == ServerStatus::connected) PanelReady::Instance->Show();
    if (status == ServerStatus::disconnected) PanelUnregistered::Instance->Show();
}

/*
 * Shows the account of the current session above the shared options widget and offers a way out of
 * it. OnShow refreshes the widget first and then reads the account from VaneNetwork, and OnHide
 * saves the settings, so changes are kept when the player leaves the panel. LogOut works in two
 * steps: it explains the way back, and logs out when the player agrees.
 */
#include "screens/flow/options/PanelMainOptions.h"

#include "engine/authored/Registry.h"
#include "engine/core/OneOnly.h"
#include "engine/core/Scene.h"
#include "engine/ui/Label.h"
#include "foundation/text/Util.h"
#include "gui/boxes/MessageBox.h"
#include "net/session/VaneNetwork.h"
#include "screens/flow/options/GUIOptionsScreen.h"
#include "state/player/GameOptions.h"

AUTHORED(PanelMainOptions, GUIScreen, OptionsScreen, LabelAccountID, LabelEmail, Reload, LogOut);

engine::Ref<PanelMainOptions> PanelMainOptions::Instance;

void PanelMainOptions::OnAwake() { engine::BecomeInstance(*this); }

void PanelMainOptions::OnShow(bool) {
    OptionsScreen->RefreshOptionsInitial();
    const VaneNetwork& network = *VaneNetwork::Instance;
    LabelAccountID->SetText("Account ID: " + network.AccountID);
    // Without an address the label is emptied, so the text of an earlier account can't stay on it.
    LabelEmail->SetText(network.Email.empty() ? "" : "E-mail: " + network.Email);
}

void PanelMainOptions::OnHide(bool) { GameOptions::Instance->SaveSettings(true); }

void PanelMainOptions::Reload() { engine::Scenes::Load("maingame"); }

void PanelMainOptions::LogOut() {
    const VaneNetwork& network = *VaneNetwork::Instance;
    const std::string player = network.ShownName();
    // The way back depends on how the player signed in. Kinds other than password and platform get
    // the last text, about the login that is saved on the device.
    const std::string wayBack =
        network.SignedInBy == SignInKind::password ? "To play " + player + " again, log in with " +
                                                         Util::Foreign(network.Email) + " and its password."
        : network.SignedInBy == SignInKind::platform
            ? "To play " + player + " again, tap \"Try again\" and sign in with Google Play."
            : player +
                  " stays saved on this device. On the next page, tap \"Continue\" to play again, or "
                  "\"Log in with e-mail\".";
    MessageBox::Instance->Show("Log Out?", wayBack, true, [] { VaneNetwork::Instance->LogOut(); }, {},
                               {.OKButtonLabel = "Log out"});
}

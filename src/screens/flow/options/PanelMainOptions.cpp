#include "screens/flow/options/PanelMainOptions.h"

#include "engine/authored/Registry.h"
#include "engine/core/OneOnly.h"
#include "engine/core/Scene.h"
#include "engine/ui/Label.h"
#include "net/session/VaneNetwork.h"
#include "screens/flow/options/GUIOptionsScreen.h"
#include "state/player/GameOptions.h"

AUTHORED(PanelMainOptions, GUIScreen, OptionsScreen, LabelAccountID, LogOut);

engine::Ref<PanelMainOptions> PanelMainOptions::Instance;

void PanelMainOptions::OnAwake() { engine::BecomeInstance(*this); }

void PanelMainOptions::OnShow(bool) {
    OptionsScreen->RefreshOptionsInitial();
    LabelAccountID->SetText("Account ID: " + VaneNetwork::Instance->AccountID);
}

void PanelMainOptions::OnHide(bool) { GameOptions::Instance->SaveSettings(true); }

void PanelMainOptions::LogOut() { engine::Scenes::Load("maingame"); }

#include "screens/flow/menu/PanelReady.h"

#include "engine/authored/Registry.h"
#include "engine/core/OneOnly.h"
#include "engine/ui/Label.h"
#include "net/session/VaneNetwork.h"
#include "screens/flow/story/PanelStory.h"
#include "screens/shared/PanelLoadLevel.h"
#include "state/campaign/ServerCampaign.h"
#include "state/hub/GameManager.h"
#include "state/player/ServerUser.h"

AUTHORED(PanelReady, GUIScreen, LabelName, PanelLoading, PanelPlayer, ClickCampaign);

engine::Ref<PanelReady> PanelReady::Instance;

void PanelReady::OnAwake() { engine::BecomeInstance(*this); }

void PanelReady::OnStart() {
    if (Quillvane::GameManager::Instance)
        Quillvane::GameManager::Instance->OnInfoLoaded.Add(this, [this] { Refresh(); });
}

void PanelReady::OnShow(bool) { Refresh(); }

void PanelReady::Refresh() {
    const Quillvane::GameManager* hub = Quillvane::GameManager::Instance.Get();
    const bool ready = hub && hub->ReadyToPlay();
    PanelLoading->SetActive(!ready);
    PanelPlayer->SetActive(ready);
    if (ready) LabelName->SetText(hub->UserData ? hub->UserData->Name : VaneNetwork::Instance->Username);
}

void PanelReady::ClickCampaign() {
    const ServerCampaign& campaign = *Quillvane::GameManager::Campaign();
    if (campaign.CurrentGameID() > 0)
        return PanelLoadLevel::Instance->ShowAndLoad_ExistingGame(campaign.CurrentGameID());
    constexpr int32_t FirstArea = 6, FirstDeck = 1;
    if (campaign.CampaignStarted)
        return PanelLoadLevel::Instance->ShowAndLoad_NewGameSingle(campaign.CurrentAreaID, FirstDeck);
    PanelStory::Instance->FinalCallback = [] {
        PanelLoadLevel::Instance->ShowAndLoad_NewGameSingle(FirstArea, FirstDeck);
    };
    PanelStory::Instance->ShowWhenFree();
}

#include "state/campaign/OwnClan.h"

#include "state/campaign/ServerCampaign.h"
#include "state/hub/GameManager.h"

ServerClan* OwnClan() {
    const ServerCampaign* campaign = Quillvane::GameManager::Campaign();
    return campaign ? campaign->Clan.get() : nullptr;
}

#include "battle/actions/flow/ActionCampaign.h"

#include "battle/actions/reading/ActionTable.h"
#include "gui/counters/InfoBarCampaign.h"
#include "state/campaign/ServerCampaign.h"
#include "state/hub/GameManager.h"

BATTLE_ACTION("ac", ActionCampaign);

void ActionCampaign::DoReadJSON(const engine::Json& element) { _campaignNode = element["c"]; }

void ActionCampaign::OnPerform(bool) {
    ServerCampaign* campaign = Quillvane::GameManager::Campaign();
    // A replayed turn tells of old amounts: the money may be spent by now.
    if (campaign && _campaignNode.IsObject() && !TurnReplay) {
        campaign->UpdateFromJSON(_campaignNode, false);
        if (InfoBarCampaign::Instance) InfoBarCampaign::Instance->UpdateGold(campaign->Gold, true);
    }
    ActionCompleted();
}

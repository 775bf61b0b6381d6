/*
 * Lends out the clan that the campaign holds; null also without a campaign.
 */
#include "state/campaign/OwnClan.h"

#include "state/campaign/ServerCampaign.h"
#include "state/upward/Records.h"

ServerClan* OwnClan() {
    const ServerCampaign* campaign = Records::Campaign();
    return campaign ? campaign->Clan.get() : nullptr;
}

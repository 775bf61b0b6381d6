/*
 * Merges area data from the server into `Areas`: newly unlocked areas, single records, and
 * explored values looked up by area id.
 */
#include "state/campaign/ServerArea.h"
#include "state/campaign/ServerCampaign.h"

RecordList<ServerArea> ServerCampaign::UnlockAreasFromJSON(const engine::Json& areas) {
    RecordList<ServerArea> unlocked = JSONSerializable::UpdateFromJSON(Areas, areas);
    for (const auto& area : unlocked) area->New = true;
    return unlocked;
}

void ServerCampaign::UpdateAreas(const engine::Json& areas) {
    JSONSerializable::UpdateSingleFromJSON(Areas, areas);
}

void ServerCampaign::UpdateAreaCompletions(const engine::Json& explored) {
    // Areas for which `explored` has no value keep the one they have.
    for (const auto& [id, area] : Areas)
        if (const engine::Json value = explored[std::to_string(id)]) area->Explored = value.Int();
}

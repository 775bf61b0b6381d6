#include "battle/actions/flow/ActionUnlockAreas.h"

#include "battle/actions/reading/ActionTable.h"
#include "engine/core/Log.h"
#include "state/campaign/ServerCampaign.h"
#include "state/hub/GameManager.h"

BATTLE_ACTION("au", ActionUnlockAreas);

void ActionUnlockAreas::DoReadJSON(const engine::Json& element) {
    const engine::Json areas = element["areas"];
    ServerCampaign* campaign = Quillvane::GameManager::Campaign();
    const int64_t unlocked =
        campaign && areas ? static_cast<int64_t>(campaign->UnlockAreasFromJSON(areas).size()) : -1;
    engine::LogInfo(fmt::format("ACTION UNLOCKED AREAS: {}", unlocked));
}

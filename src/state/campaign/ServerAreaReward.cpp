/*
 * Sums up a battle's gold and XP entries, so 50 and 20 gold give 70, and reads the heroes' XP.
 */
#include "state/campaign/ServerAreaReward.h"

#include "state/cards/RewardXP.h"
#include "state/cards/ServerCard.h"

void ServerAreaReward::UpdateFromJSON(const engine::Json& reward) {
    Gold = XP = 0;
    Cards.clear();
    for (const engine::Json& entry : reward["r"].Elements()) {
        const std::string_view kind = entry["t"].View();
        if (kind == "gold") Gold += entry["v"].Int();
        if (kind == "xp") XP += entry["v"].Int();
    }
    // Without "xp" the heroes' earlier entries stay.
    if (reward.Has("xp")) {
        HeroXP.clear();
        for (const engine::Json& hero : reward["xp"].Elements())
            HeroXP.push_back(std::make_shared<RewardXP>(hero));
    }
    // The record marks only unclaimed rewards, so a missing "uc" means claimed.
    Claimed = !reward.Has("uc");
}

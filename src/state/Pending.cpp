// Holds the place of operations that their records do not have yet; each definition there replaces the one
// here. This file goes when none is left.
#include "state/campaign/ServerCampaign.h"

[[gnu::weak]] void ServerCampaign::UpdateCurrentGames(int32_t, float) {}
[[gnu::weak]] std::shared_ptr<ServerCard> ServerCampaign::AddCard(const ServerCard&, int32_t) { return {}; }
[[gnu::weak]] std::shared_ptr<ServerCard> ServerCampaign::GetCard(int32_t, bool) const { return {}; }
[[gnu::weak]] void ServerCampaign::ReadRewards(const engine::Json&) {}

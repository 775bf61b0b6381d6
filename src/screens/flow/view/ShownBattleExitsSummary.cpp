#include "screens/battle/rewards/PanelGameSummary.h"
#include "screens/flow/view/ShownBattleExits.h"

// A battle that was finished before, or that brings nothing, comes without a claim. What is known of it
// stays.
void ShownBattleExits::ShowSummary(const engine::Json& claim, Callback completed) {
    PanelGameSummary& summary = *PanelGameSummary::Instance;
    if (claim || completed) summary.SetRewardsJSON(std::move(completed), claim);
    summary.ShowWhenFree();
}

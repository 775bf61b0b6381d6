#include "screens/battle/rewards/PanelGameSummary.h"
#include "screens/flow/view/ShownBattleExits.h"

// Without a claim, of a battle that was finished before or that brings nothing, the summary keeps its old
// data.
void ShownBattleExits::ShowSummary(const engine::Json& claim, Callback completed) {
    PanelGameSummary& summary = *PanelGameSummary::Instance;
    if (claim || completed) summary.SetRewardsJSON(std::move(completed), claim);
    summary.ShowWhenFree();
}

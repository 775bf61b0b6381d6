#include "screens/battle/rewards/PanelGameSummary.h"
#include "screens/flow/view/ShownBattleExits.h"

// `claim` is empty for a battle that was finished before or that brings nothing. If `completed` is empty too,
// the summary keeps its old data.
void ShownBattleExits::ShowSummary(const engine::Json& claim, Callback completed) {
    PanelGameSummary& summary = *PanelGameSummary::Instance;
    if (claim || completed) summary.SetRewardsJSON(std::move(completed), claim);
    summary.ShowWhenFree();
}

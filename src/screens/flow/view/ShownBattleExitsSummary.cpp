#include "screens/battle/rewards/PanelGameSummary.h"
#include "screens/flow/view/ShownBattleExits.h"

// `claim` is empty for a battle that was finished before or brings nothing: without `completed` the summary
// then keeps its old data.
void ShownBattleExits::ShowSummary(const engine::Json& claim, Callback completed) {
    PanelGameSummary& summary = *PanelGameSummary::Instance;
    if (claim || completed) summary.SetRewardsJSON(std::move(completed), claim);
    summary.ShowWhenFree();
}

/*
 * Shows one unclaimed reward at a time and a line that says how many wait. ShowFirstReward empties
 * the container and fills it with a copy of the template for the newest reward. The container
 * itself is the state: while it holds a ListItemReward, OnNews updates just the text, and
 * ClaimNext has something to click.
 */
#include "screens/campaign/PanelRewards.h"

#include "cards/lists/GUICardList.h"
#include "cards/widget/GUICard.h"
#include "engine/authored/Registry.h"
#include "engine/core/OneOnly.h"
#include "engine/ui/Label.h"
#include "foundation/text/UtilString.h"
#include "screens/campaign/ListItemReward.h"
#include "state/campaign/ServerCampaign.h"
#include "state/campaign/ServerReward.h"
#include "state/hub/GameManager.h"

#include <algorithm>

AUTHORED(PanelRewards, GUIScreen, RewardTemplate, RewardListContainer, RewardsInfoLabel, ButtonClaim,
         ClaimNext);

engine::Ref<PanelRewards> PanelRewards::Instance;

namespace {

std::string Info(size_t rewards) {
    if (rewards == 0) return "You have no rewards at this time.";
    if (rewards == 1) return "Claim your reward!";
    // The reward on the screen is not counted: 3 waiting give "2 additional rewards waiting...".
    const int others = static_cast<int>(rewards) - 1;
    return std::to_string(others) + " additional " + UtilString::Plural("reward", others) + " waiting...";
}

RecordList<ServerReward> Waiting() {
    RecordList<ServerReward> waiting;
    // Collected anew at each call, so the text and the choice follow the current claims.
    for (const auto& [id, reward] : Quillvane::GameManager::Campaign()->Rewards)
        if (!reward->Claimed) waiting.push_back(reward);
    return waiting;
}

}  // namespace

void PanelRewards::OnAwake() { engine::BecomeInstance(*this); }

void PanelRewards::ClaimNext() {
    const auto* reward = RewardListContainer->GetBelow<ListItemReward>();
    if (!reward) return;
    // Clicks the first enabled card and returns, so one call claims at most one card.
    for (GUICard* card : reward->CardList->GetCards())
        if (card->Enabled()) return card->Click();
}

void PanelRewards::OnShow(bool) { ShowFirstReward(); }

// The reward on the screen stays until the player has taken it.
void PanelRewards::OnNews() {
    if (RewardListContainer->GetBelow<ListItemReward>())
        RewardsInfoLabel->SetText(Info(Waiting().size()));
    else
        ShowFirstReward();
}

void PanelRewards::ShowFirstReward() {
    // Comes before the early return below, so that no old reward stays when none is waiting.
    for (engine::Object* child : RewardListContainer->Children()) engine::Destroy(*child);
    const RecordList<ServerReward> waiting = Waiting();
    RewardsInfoLabel->SetText(Info(waiting.size()));
    ButtonClaim->SetActive(!waiting.empty());
    if (waiting.empty()) return;
    // Safe to dereference, as the empty list has already returned.
    const auto newest = std::ranges::max_element(waiting, {}, &ServerReward::TimeAdded);
    engine::Object& shown = engine::Copy(*RewardTemplate, RewardListContainer.Get());
    shown.Transform().SetLocalScale(1);
    shown.Get<ListItemReward>()->SetDisplayObject(*newest, 0, 0);
}

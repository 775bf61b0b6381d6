/*
 * Reads raids and the rewards of war cards from the server's nodes; a reward given by id needs the
 * campaign's cards to be there already.
 */
#include "state/war/WarRecords.h"

#include "foundation/time/Timer.h"
#include "net/session/VaneNetwork.h"
#include "state/campaign/ServerCampaign.h"
#include "state/cards/ServerCard.h"
#include "state/upward/Records.h"

void ServerWarRaidInfo::UpdateFromJSON(const engine::Json& node, const JSONOptions&) {
    AttackUserID = node["u"].Int();
    AttackerName = node["un"].TextOr("");
    AttackerRank = node["ar"].Int();
    AttackerClanID = node["c"].Int();
    AttackerClanName = node["cn"].TextOr("");
    Time = node["t"].Int();
    Win = node["w"].Int() == 1;
    NewRank = node["r"].Int();
    ScoreMod = node["s"].Int();
    Gold = node["g"].Int();
    RealTime = VaneNetwork::Instance ? VaneNetwork::Instance->GetServerDateTime(Time) : 0;
}

WarCardReward::WarCardReward(const engine::Json& node) {
    const ServerCampaign* campaign = Records::Campaign();
    // A full record under "rwd" goes before an id under "rw". If neither yields a card,
    // `RewardNumber` stays 0.
    if (node.Has("rwd"))
        RewardCard = std::make_shared<ServerCard>(node["rwd"]);
    else if (node.Has("rw") && campaign)
        RewardCard = campaign->GetCard(node["rw"].Int(), false);
    if (RewardCard) RewardNumber = node["n"].Int();
}

WarCardTimerData::WarCardTimerData(const engine::Json& node) : WarCardReward(node), Claimed(node.Has("cl")) {
    if (const float wait = node["again"].Float(); wait > 0) Again = std::make_shared<Timer>(wait, wait);
    const engine::Json times = node["ar"];
    if (!times) return;
    RewardTimerRemaining = times[0].Float();
    RewardTimerTotal = times[1].Float();
    // A negative remainder means that no timer is started: [-1,3600] shows the full 3600 as
    // remaining, and `CanClaim` stays false for want of a timer. [600,3600] starts one with 600
    // left.
    if (RewardTimerRemaining < 0)
        RewardTimerRemaining = RewardTimerTotal;
    else
        RewardTimer = std::make_shared<Timer>(RewardTimerTotal, RewardTimerRemaining);
}

bool WarCardTimerData::CanClaim() const {
    return RewardTimer && RewardTimer->Remaining() <= 0 && RewardCard && !Claimed;
}

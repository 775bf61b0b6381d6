/*
 * Reads the server's record of a map area into a ServerArea and derives what pages show from it.
 * UpdateFromJSON may run many times on one object: values read behind a test for their key survive
 * an update that lacks it, while the others are overwritten. Challenge modes are kept only as ids
 * with a completed flag and are joined with the ServerRules on each request, so their list and the
 * current index depend on the rules being loaded.
 */
#include "state/campaign/ServerArea.h"

#include "engine/core/Numbers.h"
#include "foundation/text/Util.h"
#include "foundation/tiles/Coordinate.h"
#include "state/campaign/ServerCampaign.h"
#include "state/cards/HeroCard.h"
#include "state/cards/ShownRewards.h"
#include "state/codes/NamedValue.h"
#include "state/quests/ServerQuestEvent.h"
#include "state/rules/ChallengeMode.h"
#include "state/rules/ServerRules.h"
#include "state/upward/Records.h"

namespace {

constexpr float MapUnits = 100;  // units of the server's map in one unit of the world

glm::vec3 ReadPosition(const engine::Json& place) {
    // The origin stands if the place is missing or cannot be read; Guard keeps a broken place from
    // stopping the rest of the record. A distance of 250 on the server's map becomes 2.5 in the
    // world.
    glm::vec3 position(0);
    if (place.IsPresent())
        engine::Guard("the place of an area",
                      [&] { position = Coordinate(place.View()).ToVector3(0) / MapUnits; });
    return position;
}

// Zero or negative seconds give no timer at all, so users test the pointer.
std::shared_ptr<Timer> Countdown(float seconds) {
    return seconds > 0 ? std::make_shared<Timer>(seconds) : nullptr;
}

}  // namespace

// ---- reading the server's record ----

void ServerArea::UpdateFromJSON(const engine::Json& node, const JSONOptions&) {
    AreaID = node["ID"].Int();
    ParentAreaID = node["pID"].Int();
    ProgressOrder = node["p"].Int();
    Name = node["name"].TextOr("");
    Description = node["desc"].TextOr("");
    if (node.Has("sg")) StoryGoal = node["sg"].TextOr("");
    Type = NamedValue(node["type"].View(), AreaType::Main);
    Icon = node["icon"].TextOr("");
    Position = ReadPosition(node["pos"]);
    // Adds to the set without clearing it, so properties from earlier records stay.
    for (const std::string_view property : engine::SplitText(node["cp"].View(), ','))
        CustomProperties.emplace(property);
    ReadRewards(node["rws"]);
    Relics = node["r"].TextOr("");
    ReadRequirements(node);

    HasAccess = node["acc"].Int() == 1;
    HasStarted = node["st"].Int() == 1;
    HasCompleted = node["cpl"].Int() == 1;
    IsOngoing = node["og"].Int() == 1;
    ReadChallengeModes(node["chl"]);
    CurrentChallengeMode = node["md"].TextOr("");
    DifficultyLevel = node["lvl"].Int();
    LevelCount = node["lvls"].Int();
    CurrentLevelOrder = node["prg"].Int();
    CurrentCombatWon = node["cmb"].Int();
    LifeTotal = node["lt"].Int();
    ClanCost = node["cc"].Int();
    Explored = node["xpl"].Int();
    // Comes after Name and CustomProperties, which the ranking event takes over.
    ReadTimers(node);
}

void ServerArea::ReadRewards(const engine::Json& rewards) {
    if (rewards.Has("s")) {
        Rewards = ReadShownRewards(rewards["s"]);
        HasPaid = rewards["had"].Int() == 1;
        // Only heroes among the rewards have ShowAsLevel; other cards fail the cast and are passed
        // over.
        for (const auto& card : Rewards)
            if (auto* hero = dynamic_cast<HeroCard*>(card.get())) hero->ShowAsLevel = HeroCard::ShowAs::Area;
    }
    if (rewards.Has("c")) {
        ClassRewardIDs.clear();
        for (const engine::Json& id : rewards["c"].Elements()) ClassRewardIDs.push_back(id.Int());
    }
    const engine::Json challenge = rewards["ch"];
    if (!challenge) return;
    // Kept even if the record brings no card, because ChallengeReward can then look the id up
    // among the player's cards.
    _challengeRewardID = challenge["id"].Int();
    _challengeRewardNumber = challenge["n"].Int();
    if (!challenge.Has("card")) return;
    _challengeRewardCard = std::make_shared<ServerCard>(challenge["card"]);
    // The number of copies comes from "n" and replaces what the card's own record says.
    _challengeRewardCard->Number = _challengeRewardNumber;
}

void ServerArea::ReadRequirements(const engine::Json& node) {
    AllowDeckSelect = node["ds"].Int() == 1;
    if (node.Has("rhID")) {
        RequiredHeroID = node["rhID"].Int();
        RequiredHeroName = node["rhN"].TextOr("");
    }
    // Whether the requirement is met is read only together with the cards it refers to, so the two
    // stay a pair.
    if (node.Has("bc")) {
        RequiredCards = std::make_shared<ServerCard>(node["bc"]);
        IsRequirementMet = node["ub"].Int() == 1;
    }
    if (const engine::Json size = node["dszm"]) {
        DeckSizeMin = size["t"].Int();
        DeckSizeMinPerHero = size["h"].Int();
    }
    // Reset on each update, unlike values that stay when left out, since a missing entry here
    // means no limit and no cost. The attempts come as a pair: [1, 3] is one done out of three.
    AttemptsMax = CostToEnterGems = -1;
    const engine::Json entry = node["entry"];
    if (const engine::Json attempts = entry["attempts"]) {
        AttemptsDone = attempts[0].Int();
        AttemptsMax = attempts[1].Int();
    }
    if (entry.Has("gemcost")) CostToEnterGems = entry["gemcost"].Int();
}

void ServerArea::ReadChallengeModes(const engine::Json& modes) {
    if (!modes.Has("t")) return;
    // The new list replaces the old one as a whole, so the count starts over with it.
    ChallengeModes.Clear();
    ChallengeCompletedCount = 0;
    int index = 0;
    for (const engine::Json& id : modes["t"].Elements()) {
        // "t" and "c" run in parallel: ids a, b with flags 1, 0 mean that a is completed and b is
        // not, and the count becomes 1.
        const bool completed = modes["c"][index++].Int() == 1;
        ChallengeModes.Set(id.TextOr(""), completed);
        ChallengeCompletedCount += completed;
    }
}

void ServerArea::ReadTimers(const engine::Json& node) {
    // Keeps the old timer if "xpt" is missing, whereas the pillage timer is set anew or cleared by
    // each record.
    if (node.Has("xpt")) ExpireTimer = std::make_shared<Timer>(node["xpt"].Float());
    PillageTimer = Countdown(node["plgt"].Float());
    if (node.Has("rank")) {
        if (!RankingEvent) RankingEvent = std::make_shared<ServerQuestEvent>();
        *RankingEvent = ServerQuestEvent();  // in place: an open page shows this object
        RankingEvent->UpdateFromJSON(node["rank"]);
        // Set after reading the event, so that the area's name wins over one from the event's own
        // record.
        RankingEvent->Name = Name;
        if (HasProperty("gauntlet")) RankingEvent->Type = "gauntlet";
    }
    // The ranking ends when the area closes.
    if (RankingEvent && ExpireTimer) RankingEvent->Deadline = ExpireTimer;
    Refresh = RefreshTimer(node["rfr"].Double());
}

void ServerArea::UpdatePillageTimer(const engine::Json& pillage) {
    PillageTimer = Countdown(pillage["a" + std::to_string(AreaID)].Float());
}

// ---- values derived from the record ----

std::string ServerArea::CompletedPercent() const {
    // Also keeps the division below from meeting a level count of zero.
    if (CurrentLevelOrder < 1 || LevelCount < 1) return "0%";
    // Multiplies in 64 bits, so large orders cannot overflow, and rounds down: 2 of 3 levels give
    // 200 / 3 = 66.
    return std::to_string(int64_t(CurrentLevelOrder) * 100 / LevelCount) + "%";
}

std::shared_ptr<ServerCard> ServerArea::ChallengeReward() const {
    if (_challengeRewardCard) return _challengeRewardCard;
    ServerCampaign* campaign = Records::Campaign();
    const auto known = campaign ? campaign->GetCard(_challengeRewardID, false) : nullptr;
    if (!known) return nullptr;
    // Works on a copy, because setting the reward's number on the card from the campaign would
    // change how many the player owns.
    auto card = std::make_shared<ServerCard>(*known, false);
    card->Number = _challengeRewardNumber;
    return card;
}

RecordList<ChallengeMode> ServerArea::GetChallengeModes() const {
    RecordList<ChallengeMode> modes;
    const ServerRules* rules = Records::Rules();
    if (!rules) return modes;
    // Ids that the rules don't know are skipped, so a position in this list can differ from the
    // position in ChallengeModes.
    for (const auto& [id, completed] : ChallengeModes)
        if (const auto mode = rules->ChallengeModes.Get(id))
            modes.push_back(std::make_shared<ChallengeMode>(*mode, completed));
    return modes;
}

std::shared_ptr<ChallengeMode> ServerArea::GetChallenge(int32_t index) const {
    const auto modes = GetChallengeModes();
    // `index` counts in the list of GetChallengeModes, as GetCurrentChallengeIndex does; its -1
    // for no challenge gives null here.
    return index >= 0 && static_cast<size_t>(index) < modes.size() ? modes[static_cast<size_t>(index)]
                                                                   : nullptr;
}

int32_t ServerArea::GetCurrentChallengeIndex() const {
    const auto modes = GetChallengeModes();
    // Also ends in -1 if the current mode is not among the rules.
    for (size_t i = 0; i < modes.size(); ++i)
        if (modes[i]->ID == CurrentChallengeMode) return static_cast<int32_t>(i);
    return -1;
}

/*
 * Fills a player's public record from the server's JSON, answers for his rank and score in the
 * main ranking or an event, and compares players for sorting. Records may be partial: many fields
 * keep their value when their key is missing, while some are reset.
 */
#include "state/player/ServerUser.h"

#include "engine/data/NameOrder.h"
#include "engine/data/Unicode.h"
#include "state/rules/ServerRules.h"
#include "state/upward/Records.h"

ServerUser::ServerUser(const engine::Json& node) {
    // Overrides the defaults of the header, as UpdateFromJSON leaves these three alone when their
    // keys are missing.
    Score = Level = LastOn = 0;
    ServerUser::UpdateFromJSON(node);
}

void ServerUser::UpdateFromJSON(const engine::Json& node, const JSONOptions&) {
    const auto readText = [&](const char* key, std::string& field) {
        if (node.Has(key)) field = node[key].TextOr("");
    };
    const auto readNumber = [&](const char* key, int32_t& field) {
        if (node.Has(key)) field = node[key].Int();
    };
    // An ID of 0 or below, or none, keeps the one that SetID or an earlier record has given.
    if (const int32_t id = node["uid"].Int(); id > 0) UserID = id;
    Name = node["un"].TextOr("");
    readText("p", Portrait);
    readText("di", DefenseLevelImage);
    if (const int32_t rank = node["r"].Int(); rank > 0) Rank = rank;
    const int32_t rankShow = node["rs"].Int();
    // With "r" 12 and no "rs", RankShow becomes 12.
    RankShow = rankShow > 0 ? rankShow : Rank;
    readNumber("s", Score);
    readNumber("l", Level);
    // Unlike the fields around it, a missing "cid" is read as news: the player has no clan.
    ClanID = node.Has("cid") ? node["cid"].Int() : -1;
    readText("cn", ClanName);
    readText("cr", ClanRank);
    readNumber("lo", LastOn);
    StatCompletionRank = node.Has("cpl") ? node["cpl"].Int() : -1;

    const engine::Json statistics = node["st"];
    // A record without "st" keeps the statistics that were read before.
    if (!statistics) return;
    StatCompletion = statistics["cp"].Int();
    StatChallenges = statistics["chl"].Int();
    StatCardCount.clear();
    for (const engine::Json& row : statistics["cs"]["a"]) StatCardCount.push_back(row[0].Int());
    StatGearCount = JSONHelper::MakeIntListFromJSON(statistics["cs"]["e"]);
}

// ---- rankings ----

int32_t ServerUser::GetRank(std::string_view event) const {
    return event.empty() ? Rank : EventRank.Get(event, -1);
}
int32_t ServerUser::GetRankShow(std::string_view event) const {
    return event.empty() ? RankShow : EventRankShow.Get(event, -1);
}
int32_t ServerUser::GetScore(std::string_view event) const {
    return event.empty() ? Score : EventScore.Get(event, -1);
}

void ServerUser::SetEventRankAndScore(std::string_view event, int32_t rank, int32_t rankShow, int32_t score) {
    // The war's values go to the main fields and also to the event tables below, so that GetRank
    // gives the same for "wu" as for an empty event.
    if (event.empty() || event == "wu") {  // the main ranking is that of the war
        Rank = rank;
        RankShow = rankShow;
        Score = score;
    }
    EventRank.Set(event, rank);
    EventRankShow.Set(event, rankShow);
    EventScore.Set(event, score);
}

// ---- sorting ----

int ServerUser::CompareByAlpha(const ServerUser& a, const ServerUser& b) {
    return engine::CompareNames(engine::ToLower(a.Name), engine::ToLower(b.Name));
}

int ServerUser::CompareByLevel(const ServerUser& a, const ServerUser& b) { return b.Level - a.Level; }

int ServerUser::CompareByLastOn(const ServerUser& a, const ServerUser& b) {
    // The smaller LastOn comes first, so who was here most recently leads; equal ones go by name.
    return a.LastOn == b.LastOn ? CompareByAlpha(a, b) : a.LastOn - b.LastOn;
}

int ServerUser::CompareByRank(const ServerUser& a, const ServerUser& b) {
    const ServerRules* rules = Records::Rules();
    // Without the rules all clan ranks count as equal and the names decide.
    const int order = rules ? rules->PlaceOfRank(a.ClanRank) - rules->PlaceOfRank(b.ClanRank) : 0;
    return order == 0 ? CompareByAlpha(a, b) : order;
}

int ServerUser::CompareByScore(const ServerUser& a, const ServerUser& b) {
    return a.Score == b.Score ? CompareByAlpha(a, b) : b.Score - a.Score;
}

#pragma once
#include "state/DayCount.h"
#include "state/NewerKeys.h"

#include <cstdint>
#include <map>
#include <optional>
#include <vector>

// Gold from a player's keep that is at stake in a running raid. If the raid has not ended by `Until`, the
// player gets it back.
struct GoldAside {
    std::int64_t Gold = 0, Until = 0;
    NewerKeys Newer{};
};

// The opponents whose keeps a player may raid until the time `Until`, which is 0 after he has chosen one.
struct RaidOffer {
    std::int64_t Until = 0;
    std::vector<Json> Stakes{};          // for each keep: {"id", "win", "loss", "gold"}
    std::vector<std::int64_t> Before{};  // user ids of the offers before this one, the latest at the end
    NewerKeys Newer{};
};

// A player's score, gold and reports in the war.
struct WarRecord {
    WarRecord() = default;
    explicit WarRecord(const Json& kept);
    Json Save() const;

    std::optional<int> Score{};          // set by his first raid, or the first one on his keep
    int Stash = 0;                       // gold in his keep
    int Attacks = 0, Defences = 0;       // raids and defences that he has won
    std::optional<std::int64_t> Week{};  // the first week whose prize he has not got yet
    std::int64_t Told = 0;               // the time up to which he knows all raids on his keep
    // The raids on his keep, in the form that clients read, the latest at the end.
    std::vector<Json> Reports{};
    std::map<int, GoldAside> Aside{};  // by the user id of the raider
    DayCount Refills{};
    std::optional<std::int64_t> NextRaider{};  // the time of the next raid by a villager
    RaidOffer Offer{};
    // The user ids of opponents that he has paid to replace since his last raid. They are offered only if
    // others are missing.
    std::vector<std::int64_t> TurnedDown{};
    // Opponents that he has beaten, and the time until which they are offered only if others are missing.
    std::map<int, std::int64_t> Beaten{};
    int OlderPrize = 0;  // in data of older servers: his place at the end of a week
    NewerKeys Newer{};
};

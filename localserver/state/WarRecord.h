#pragma once
#include "state/DayCount.h"
#include "state/NewerKeys.h"

#include <cstdint>
#include <map>
#include <optional>
#include <vector>

// Gold of a keep that a raider who fights on was promised. Its owner has it back at this time.
struct GoldAside {
    std::int64_t Gold = 0, Until = 0;
    NewerKeys Newer{};
};

// The keeps that a player may raid, up to this time; 0: he has chosen one.
struct RaidOffer {
    std::int64_t Until = 0;
    std::vector<Json> Stakes{};          // of each: {"id", "win", "loss", "gold"}
    std::vector<std::int64_t> Before{};  // those of the last offer, by their owners
    NewerKeys Newer{};
};

// What a player's raids, and those on his keep, have made of him.
struct WarRecord {
    WarRecord() = default;
    explicit WarRecord(const Json& kept);
    Json Save() const;

    std::optional<int> Score{};          // from the first fight on
    int Stash = 0;                       // gold in his keep
    int Attacks = 0, Defences = 0;       // that he has won
    std::optional<std::int64_t> Week{};  // the first whose prize he has not got yet
    std::int64_t Told = 0;               // up to when he has heard of raids on his keep
    std::vector<Json> Reports{};         // of these, as clients read them, the last one at the end
    std::map<int, GoldAside> Aside{};    // by raider
    DayCount Refills{};
    std::optional<std::int64_t> NextRaider{};  // when a villager comes
    RaidOffer Offer{};
    std::vector<std::int64_t> TurnedDown{};  // opponents whom he has paid to be rid of, by their owners
    std::map<int, std::int64_t> Beaten{};    // until when they are not offered to him again
    int OlderPrize = 0;                      // his place in a week that an older server has ended
    NewerKeys Newer{};
};

#pragma once
#include "base/Json.h"

#include <cstdint>
#include <set>
#include <string>
#include <vector>

// What the server remembers of a player besides his goods. Each member has its key in one table of Notes.cpp.
struct Notes {
    // The player's account.
    bool IsTester = false, IsPremium = false;
    bool HasVisited = false;
    std::int64_t Seen = 0;             // the hour in which the player last heard the news
    std::int64_t There = 0;            // and that in which the player last asked for anything
    std::int64_t Luck = 0, Rolls = 0;  // the player's chance goes by both, and he is told neither
    int Renamed = 0;
    int Rating = -1;  // the player's choice, once he was asked for it
    std::vector<std::string> Tutorials{};

    // Battles and the story.
    int Battles = 0, Wins = 0;
    int Deck = 1, Area = 0;  // the last that the player fought with, and in
    int Gifts = 0, Tips = 0;
    std::set<std::string> Story{}, SkippedLevels{};
    // Skipped on the player's first walk: their cards wait for the next one.
    std::set<std::string> UnwonLevels{};
    // Areas, levels and challenges that have paid the player before he began the story anew: "10", "10.3",
    // "10.swift".
    std::set<std::string> Explored{};
    Json Given{};  // the cards that scenes have given the player, by their level: "9.7.431"; null in older
                   // data
    int DeckPages = 0;
    Json Rations{};  // by kind: when the player has all of them again

    // The gauntlet.
    std::int64_t GauntletScore = 0, GauntletWeek = 0, GauntletTold = 0;
    int GauntletRank = 0, GauntletPrize = 0;

    // Little documents that one source reads and writes.
    Json Keep{}, War{}, Events{}, ClanQuest{};
    Json Login{}, DailyGems{}, Video{};
    Json Messages{};        // to the player, until they have arrived
    std::int64_t Told = 0;  // the number of the last one
    Json Packs{}, Shelves{}, Orders{}, Jobs{};
    std::vector<std::string> Dealt{};     // the cards of the last pack, until the player has seen them
    std::vector<std::string> Purchase{};  // what money has brought the player last, likewise, in lines
    std::int64_t DealtAt = 0;             // when the player got either
    Json Lent{}, Helped{};
    Json Debts{};  // earned, and not in the player's inbox yet

    // The store, and the player's clan when he was last answered.
    std::vector<std::string> Bought{};  // what is sold once only
    std::int64_t ShelvesTold = 0;
    int Clan = 0;
    std::set<std::string> SharedWeeks{};  // in which the clan quests began that have paid the player lately

    Notes() = default;
    explicit Notes(const Json& saved);
    Json Save() const;
    void Withdraw(const std::string& type);  // messages that hold no longer
};

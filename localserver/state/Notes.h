#pragma once
#include "base/Json.h"
#include "state/KeepRecord.h"
#include "state/NewerKeys.h"
#include "state/WarRecord.h"

#include <cstdint>
#include <map>
#include <optional>
#include <set>
#include <string>
#include <vector>

// The hero whom the player lends to his clan, and the renown that the hero has earned by it.
struct HeroLoan {
    int Hero = 0;  // 0: the player has not chosen one
    std::int64_t Renown = 0;
    NewerKeys Newer{};

    bool operator==(const HeroLoan&) const = default;
};

// How many days in a row the player has signed in.
struct LoginStreak {
    std::int64_t Day = 0;  // the last one
    int Days = 0;
    bool IsClaimed = false;  // the reward of the fifth
    NewerKeys Newer{};
};

// Gems that the player has bought for some days, and gets day by day.
struct DailyGems {
    int Gems = 0;                        // a day
    std::int64_t Day = 0;                // on which he has got them last
    std::optional<std::int64_t> Left{};  // payments
    std::int64_t OlderEnd = 0;           // older servers have kept when they end
    NewerKeys Newer{};
};

struct WatchedVideo {
    std::string ID{};
    int Battle = 0;
    Json Card{};  // the reward that it opens
    NewerKeys Newer{};
};

// The videos that the player is watching, by what they bring.
struct VideoRecord {
    VideoRecord() = default;
    explicit VideoRecord(const Json& kept);
    Json Save() const;

    std::int64_t Next = 0;  // when there is another one for gems
    std::optional<WatchedVideo> ForGems{}, ForCard{};
    NewerKeys Newer{};
};

// What the player has done in an event.
struct EventRecord {
    std::map<std::string, std::int64_t> Deeds{};  // how often
    std::int64_t Points = 0, Milestone = 0;       // the one that he was paid for last
    std::optional<int> Place{};                   // once the event is over
    bool HasPrize = false;                        // that place brings one
    NewerKeys Newer{};
};

struct WorkshopJob {
    struct Part {
        int Card = 0, Number = 0;
    };
    std::string Type{};  // "Craft", "Upgrade" or "Dismantle"; empty while nothing is done
    int Made = 0;        // a card, and how many
    std::int64_t Number = 0;
    std::vector<Part> Parts{};
    std::int64_t Seconds = 0;  // that one takes
    std::int64_t Until = 0;
    NewerKeys Newer{};
};

// What lies on a shelf of the merchant.
struct Goods {
    std::int64_t Filling = 0;  // since which it lies there
    Json Places{};             // as they are authored
    NewerKeys Newer{};
};

// What the player has earned, and does not find in his inbox yet.
struct Debt {
    std::int64_t At = 0;
    std::string Text{};
    Json Rewards{};  // as they are authored
    NewerKeys Newer{};
};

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
    // The cards that scenes have given the player, by their level: "9.7.431"; none in older data.
    std::optional<std::set<std::string>> Given{};
    int DeckPages = 0;
    std::map<std::string, std::int64_t> Rations{};  // by kind: when the player has all of them again

    // The gauntlet.
    std::int64_t GauntletScore = 0, GauntletWeek = 0, GauntletTold = 0;
    int GauntletRank = 0, GauntletPrize = 0;

    KeepRecord Keep{};
    WarRecord War{};
    std::map<std::string, EventRecord> Events{};
    LoginStreak Login{};
    ::DailyGems DailyGems{};
    VideoRecord Video{};
    std::map<int, WorkshopJob> Jobs{};  // by their places in the workshop
    HeroLoan Lent{};
    std::map<int, std::int64_t> Helped{};  // by members of his clan: when their heroes have helped him last
    std::vector<Debt> Debts{};
    Json ClanQuest{};  // what older servers have kept here

    Json Messages{};        // to the player, as clients read them, until they have arrived
    std::int64_t Told = 0;  // the number of the last one

    // By kind: how many packs are left until a card of each such rarity is sure to come.
    std::map<std::string, std::map<std::string, int>> Packs{};
    std::map<std::string, Goods> Shelves{};
    // Of real money, the first one first: the product or, once it was handed over, what has come in lines.
    Json Orders{};
    std::vector<std::string> Dealt{};     // the cards of the last pack, until the player has seen them
    std::vector<std::string> Purchase{};  // what money has brought the player last, likewise, in lines
    std::int64_t DealtAt = 0;             // when the player got either

    // The store, and the player's clan when he was last answered.
    std::vector<std::string> Bought{};  // what is sold once only
    std::int64_t ShelvesTold = 0;
    int Clan = 0;
    std::set<std::string> SharedWeeks{};  // in which the clan quests began that have paid the player lately
    NewerKeys Newer{};

    Notes() = default;
    explicit Notes(const Json& saved);
    Json Save() const;
    void Withdraw(const std::string& type);  // messages that hold no longer
};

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

// The hero that the player lends to his clan, and the renown that the hero has earned by it since the last
// claim.
struct HeroLoan {
    int Hero = 0;  // 0: the player has not chosen one
    std::int64_t Renown = 0;
    NewerKeys Newer{};

    bool operator==(const HeroLoan&) const = default;
};

// How many days in a row the player has signed in: up to 5. The count stops until he has claimed the fifth
// day's reward, and then begins again.
struct LoginStreak {
    std::int64_t Day = 0;  // the last day that was counted
    int Days = 0;
    bool IsClaimed = false;  // whether the fifth day's reward was claimed
    NewerKeys Newer{};
};

// Gems that the player has bought, and gets in daily parts.
struct DailyGems {
    int Gems = 0;                        // gems for each day
    std::int64_t Day = 0;                // the last day on which he has got them
    std::optional<std::int64_t> Left{};  // days for which he still gets them
    std::int64_t OlderEnd = 0;           // in data of older servers: the time at which the gems end
    NewerKeys Newer{};
};

struct WatchedVideo {
    std::string ID{};
    int Battle = 0;
    Json Card{};  // the card that the video unlocks
    NewerKeys Newer{};
};

// The videos that the player is watching: for gems, and for a card.
struct VideoRecord {
    VideoRecord() = default;
    explicit VideoRecord(const Json& kept);
    Json Save() const;

    std::int64_t Next = 0;  // the time of the next video for gems
    std::optional<WatchedVideo> ForGems{}, ForCard{};
    NewerKeys Newer{};
};

// The player's points and place in an event.
struct EventRecord {
    std::map<std::string, std::int64_t> Deeds{};  // how often he has done each deed
    std::int64_t Points = 0, Milestone = 0;       // his points, and the highest sum that was rewarded
    std::optional<int> Place{};                   // his final place, set when the event is over
    bool HasPrize = false;                        // his place has a prize
    NewerKeys Newer{};
};

struct WorkshopJob {
    struct Part {
        int Card = 0, Number = 0;
    };
    std::string Type{};       // "Craft", "Upgrade" or "Dismantle"; empty while nothing is done
    int Made = 0;             // the card that is made
    std::int64_t Number = 0;  // how many copies of it
    std::vector<Part> Parts{};
    std::int64_t Seconds = 0;  // for each copy; when cards are dismantled, for all together
    std::int64_t Until = 0;
    NewerKeys Newer{};
};

// The goods on a shelf of the shop.
struct Goods {
    std::int64_t Filling = 0;  // the number of the stock to which they belong
    Json Places{};             // in the form of the world's files
    NewerKeys Newer{};
};

// Rewards that the player has earned, but that are not yet in his inbox.
struct Debt {
    std::int64_t At = 0;
    std::string Text{};
    Json Rewards{};  // in the form of the world's files
    NewerKeys Newer{};
};

// The stored facts about a player that have no member of their own in Profile. Each member has its key in the
// table of Notes.cpp.
struct Notes {
    // The player's account.
    bool IsTester = false, IsPremium = false;
    bool HasVisited = false;
    std::int64_t Seen = 0;   // the player's last start or refresh, in hours since 1970
    std::int64_t There = 0;  // his last request, in hours since 1970
    // The seed of his random numbers, and how many were drawn; clients are not told these.
    std::int64_t Luck = 0, Rolls = 0;
    int Renamed = 0;
    int Rating = -1;  // the player's answer when he was asked for a rating; -1 before
    std::vector<std::string> Tutorials{};

    // Battles and the story.
    int Battles = 0, Wins = 0;
    int Deck = 1, Area = 0;   // the deck of his last battle; the area of the last one that was not a raid
    int Gifts = 0, Tips = 0;  // how many gifts for battles, and tips after defeats, he has got
    std::set<std::string> Story{},  // what scenes have noted about his answers
        SkippedLevels{};            // levels that he will skip when he comes to them
    // Levels that the player has passed by skipping them: he gets their cards when he first wins them.
    std::set<std::string> UnwonLevels{};
    // Areas, levels and challenges that had given their rewards before the player began the story anew: "10",
    // "10.3", "10.swift".
    std::set<std::string> Explored{};
    // The cards that scenes have given the player, as "AREA.LEVEL.CARD": "9.7.431". Not set in older data.
    std::optional<std::set<std::string>> Given{};
    int DeckPages = 0;
    // The time at which the player has all attack points again, by AttackPoints::Kind: "clan" or "war".
    std::map<std::string, std::int64_t> Rations{};

    std::int64_t GauntletScore = 0,  // the player's best score
        GauntletWeek = 0,            // the week of that score
        GauntletTold = 0;            // the last week that his client was told
    int GauntletRank = 0,            // his place
        GauntletPrize = 0;           // in data of older servers: his place in a week that is not paid yet

    KeepRecord Keep{};
    WarRecord War{};
    std::map<std::string, EventRecord> Events{};
    LoginStreak Login{};
    ::DailyGems DailyGems{};
    VideoRecord Video{};
    std::map<int, WorkshopJob> Jobs{};  // by their places in the workshop
    HeroLoan Lent{};
    std::map<int, std::int64_t> Helped{};  // the last time that each member of his clan has helped him
    std::vector<Debt> Debts{};
    Json ClanQuest{};  // only in data of older servers

    Json Messages{};        // messages to the player, until a client has confirmed them
    std::int64_t Told = 0;  // the number of the last message

    // By kind of pack and rarity: after how many packs such a card is sure to come.
    std::map<std::string, std::map<std::string, int>> Packs{};
    std::map<std::string, Goods> Shelves{};
    // Orders for real money, the oldest first: the product, or after its delivery the lines about it.
    Json Orders{};
    std::vector<std::string> Dealt{};  // names of rewards that the player may not have seen: Packs::NoteDealt
    // What the player has got for products that are sold only once: lines of text, until he has seen them.
    std::vector<std::string> Purchase{};
    std::int64_t DealtAt = 0;  // the time at which `Dealt` or `Purchase` last grew

    std::vector<std::string> Bought{};    // the products that he has bought, of those that are sold only once
    std::int64_t ShelvesTold = 0;         // the number of the shop's stock that his client was last told
    int Clan = 0;                         // the player's clan at his last request
    std::set<std::string> SharedWeeks{};  // weeks of the last clan quests for which he got a reward
    NewerKeys Newer{};

    Notes() = default;
    explicit Notes(const Json& saved);
    Json Save() const;
    void Withdraw(const std::string& type);  // removes messages of a type that are no longer true
};

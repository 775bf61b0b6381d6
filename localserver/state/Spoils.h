#pragma once
#include "base/Json.h"
#include "state/NewerKeys.h"

#include <map>
#include <set>
#include <string>
#include <vector>

// What the player's last battle has brought. All of it is his when the battle ends; what stands here he has
// still to hear of, until he has gone on from its summary, or may still open, until the next battle begins.
struct Spoils {
    int Battle = -1;
    Json Summary{};                    // as clients show it; null once the player has gone on
    std::int64_t Gold = 0;             // of it: the summary counts it onto what the player has had
    std::vector<std::string> Deeds{};  // that quests and events have counted
    Json LockedCard{};                 // a reward that a video or the premium account opens
    Json Lesson{};  // what leads back to a summary from which the player has to learn something

    // Until the player has asked for the summary: the cards that are new then, and the deck that takes them;
    // 0 for none.
    bool IsUnclaimed = false;
    std::map<int, int> Cards{};
    int Deck = 0;

    // What has changed with it. The player's client hears of it with the summary, or with everything at its
    // start.
    struct Changes {
        std::set<int> Cards{}, Heroes{}, Decks{}, Areas{}, Gifts{};
    };
    Changes Changed{};
    bool IsOpen = false;  // the player has not gone on yet
    bool IsTold = false;
    NewerKeys Newer{};

    Spoils() = default;
    explicit Spoils(const Json& saved);
    Json Save() const;
};

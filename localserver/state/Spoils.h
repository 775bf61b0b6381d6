#pragma once
#include "base/Json.h"
#include "state/NewerKeys.h"

#include <map>
#include <optional>
#include <set>
#include <string>
#include <vector>

// The rewards of the player's last battle. He owns them from its end. They are kept here until he has gone on
// from the battle's summary; the locked card until his next battle begins.
struct Spoils {
    int Battle = -1;
    Json Summary{};                    // the summary that clients show; null when the player has gone on
    std::int64_t Gold = 0;             // gold from this battle, which the summary adds to the player's sum
    std::vector<std::string> Deeds{};  // deeds that quests and events have counted
    Json LockedCard{};                 // a card that a video or the premium account unlocks
    Json Lesson{};  // a battle and its summary, shown again at the next start if their tutorial is still due

    // What the claim still has to do with the cards that the battle has brought.
    struct Won {
        int Deck = 0;                // the deck to which the claim adds them; 0 for none
        std::map<int, int> Cards{};  // the number of new copies of each card
        NewerKeys Newer{};
    };
    std::optional<Won> Unclaimed{};  // none when the player has claimed his rewards

    // Ids of what the battle has changed. The client is told with the summary, or at its next start.
    struct Changes {
        std::set<int> Cards{}, Heroes{}, Decks{}, Areas{}, Gifts{};
    };
    std::optional<Changes> Changed{};  // none when the player has gone on from the summary
    bool IsTold = false;               // the client has been told the rewards
    NewerKeys Newer{};

    Spoils() = default;
    explicit Spoils(const Json& saved);
    Json Save() const;

    bool IsOpen() const { return Changed.has_value(); }  // the player has not gone on from the summary
};

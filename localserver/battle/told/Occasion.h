#pragma once
#include "base/Json.h"
#include "battle/rules/Unit.h"

#include <cstdint>
#include <string>

// Who fights a battle, and where: facts for clients that the rules don't need.
struct Occasion {
    static constexpr int Opponent = 900;  // the user id of the opponent; players have ids from 1000 on
    static constexpr int SwiftRounds = 12;

    int Battle = 0;
    int Player = 0;
    std::string PlayerName{}, OpponentName{};
    int Defender = 0;  // in a raid: the player whose keep is attacked
    int Area = 0, Level = 0;
    int Deck = 0;
    std::string Challenge{};
    bool IsTest = false;
    bool MayRise = false;        // the player can bring his fallen heroes back for gems
    std::int64_t ExpiresAt = 0;  // the time at which the battle ends as lost; 0 for never
    // In a raid: what can be won and lost; in a clan quest: the clan and the quest for which it counts.
    Json Stakes{};

    Occasion() = default;
    explicit Occasion(const Json& saved);
    // The occasion of a saved battle; an empty one without a battle.
    static Occasion Of(const Json& battle) { return Occasion(battle["occasion"]); }
    Json Save() const;
    // The round by which a "swift" challenge has to be won; 0 for others.
    int LastRound() const { return Challenge == "swift" ? SwiftRounds : 0; }
    int UserOf(Side side) const { return side == Side::Player ? Player : side == Side::Enemy ? Opponent : 0; }
};

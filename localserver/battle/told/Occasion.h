#pragma once
#include "base/Json.h"
#include "battle/rules/Unit.h"

#include <cstdint>
#include <string>

// Who fights a battle, and where: what its rules do not know and clients are told.
struct Occasion {
    static constexpr int Opponent = 900;  // who plays the other side; players begin at 1000
    static constexpr int SwiftRounds = 12;

    int Battle = 0;
    int Player = 0;
    std::string PlayerName{}, OpponentName{};
    int Defender = 0;  // of a raid: whose keep it is
    int Area = 0, Level = 0;
    int Deck = 0;
    std::string Challenge{};
    bool IsTest = false;
    bool MayRise = false;        // the player's company can stand up again for gems
    std::int64_t ExpiresAt = 0;  // 0 for never
    Json Stakes{};               // of a raid: what it can bring and cost; of a clan quest: for whom it counts

    Occasion() = default;
    explicit Occasion(const Json& saved);
    // Of a battle as it is kept; an empty one without a battle.
    static Occasion Of(const Json& battle) { return Occasion(battle["occasion"]); }
    Json Save() const;
    // The round by which its challenge wants it won; 0 if it has time.
    int LastRound() const { return Challenge == "swift" ? SwiftRounds : 0; }
    int UserOf(Side side) const { return side == Side::Player ? Player : side == Side::Enemy ? Opponent : 0; }
};

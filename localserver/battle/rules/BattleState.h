#pragma once
#include "base/Json.h"
#include "battle/rules/Board.h"
#include "battle/rules/Card.h"
#include "battle/rules/Dice.h"
#include "battle/rules/Unit.h"

#include <array>
#include <string>
#include <vector>

// All that a battle is at one moment: what is saved, and what others look at.
struct BattleState {
    int Turn = 0;             // of both sides; the player's are even
    bool IsTurnOver = false;  // ended, and the next one has not begun
    bool IsTruce = false;     // until the player's next turn nobody strikes, and the night takes nothing
    Board Ground{};
    Dice Chance{};
    std::vector<Unit> Units{};   // by their ids, also who has fallen
    std::vector<Unit> AtHome{};  // heroes of the player who have not come: some levels have copies of them
    std::vector<Card> InPlay{};
    std::array<Piles, 2> Sides{};  // of the player and of the enemy
    std::vector<int> Offered{};    // cards of which the player has to choose one before all else
    int Sight = 0;                 // nobody's range is more; 0 when it is light
    int SightUntil = -1;           // the turn in which it is light again; -1 stays
    int NextID = 0;

    BattleState() = default;
    explicit BattleState(const Json& saved);
    Json Save() const;

    Side Active() const { return Turn % 2 == 0 ? Side::Player : Side::Enemy; }
    int Round() const { return Turn / 2 + 1; }
    Piles& PilesOf(Side side) { return Sides.at(std::size_t(side)); }
    const Piles& PilesOf(Side side) const { return Sides.at(std::size_t(side)); }
    const Unit* Find(int unit) const;
    const Unit* Find(const std::string& key) const;  // the last one of that name
    const Unit* StandsAt(Tile tile) const;
    // Tiles under all who stand there, but for this one. A unit that lies in ambush is in nobody's way.
    Tiles TakenBy(int exceptUnit = 0) const;
};

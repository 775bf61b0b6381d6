#pragma once
#include "base/Json.h"
#include "battle/rules/Board.h"
#include "battle/rules/Card.h"
#include "battle/rules/Dice.h"
#include "battle/rules/Unit.h"

#include <array>
#include <string>
#include <vector>

// The whole state of a battle at one moment, as it is saved and as other code reads it.
struct BattleState {
    int Turn = 0;             // counts the turns of both sides; the player's are even
    bool IsTurnOver = false;  // the turn has ended, and the next one has not begun
    bool IsTruce = false;     // until the player's next turn the enemy does nothing, and night takes no life
    Board Ground{};
    Dice Chance{};
    std::vector<Unit> Units{};  // sorted by id, with the fallen ones
    // The player's heroes who are not in this battle. Some levels add copies of them as units.
    std::vector<Unit> AtHome{};
    std::vector<Card> InPlay{};
    std::array<Piles, 2> Sides{};  // the cards of the player, then those of the enemy
    // The player has to choose one of these cards before he can do anything else.
    std::vector<int> Offered{};
    int Sight = 0;        // the longest range in the dark, to which cards can add; 0 when it is light
    int SightUntil = -1;  // the turn in which it is light again; -1 for never
    int NextID = 0;

    BattleState() = default;
    explicit BattleState(const Json& saved);
    Json Save() const;

    Side Active() const { return Turn % 2 == 0 ? Side::Player : Side::Enemy; }
    int Round() const { return Turn / 2 + 1; }
    Piles& PilesOf(Side side) { return Sides.at(std::size_t(side)); }
    const Piles& PilesOf(Side side) const { return Sides.at(std::size_t(side)); }
    const Unit* Find(int unit) const;
    const Unit* Find(const std::string& key) const;  // the unit that was added last with this key
    const Unit* StandsAt(Tile tile) const;
    // The tiles of all units that stand, except this one. A hidden unit blocks no tile.
    Tiles TakenBy(int exceptUnit = 0) const;
};

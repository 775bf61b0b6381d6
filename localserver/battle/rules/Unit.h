#pragma once
#include "battle/rules/Tile.h"

#include <map>
#include <string>

// Who somebody fights for. Bystanders fight for none.
enum class Side { Player, Enemy, None };
constexpr Side Other(Side side) {
    return side == Side::Player ? Side::Enemy : side == Side::Enemy ? Side::Player : side;
}

enum class Element { None = -1, Fire, Holy, Ice, Storm, Unholy };

struct Stats {
    int Life = 0;  // at most
    int ArmorMelee = 0, ArmorMissile = 0;
    int DamageMelee = 0, DamageMissile = 0;
    int Range = 0, Reach = 0;
    int Move = 0, Sprint = 0;
    int Crit = 0;
    int PowerPerTurn = 0, PowerCost = 0;
    std::map<std::string, int> Effects{};  // by the letters of the card list: "na", "nto", "st", "cm" ...
    std::map<Element, char> Elements{};    // 'i' nothing, 'p' half, 'w' half more
    bool Has(const std::string& effect) const { return Effects.contains(effect); }
    bool operator==(const Stats&) const = default;
};

// Somebody on the board. Who has fallen stays in the list of a battle: heroes lie there, a chest stands open
// until the turn ends, creatures are gone.
struct Unit {
    int ID = 0;
    std::string Name{};
    std::string Key{};     // what its level calls it: "nib", "aldwen"
    std::string Kind{};    // "goblin", "fighter" ...
    std::string Figure{};  // how it looks, with its options
    std::string Class{};   // of a hero: one letter
    int Hero = 0;          // of a hero: the number in the company
    int Level = 1, Renown = 0;
    Side Owner = Side::Enemy;
    Tile At{};
    int Size = 1;    // so many tiles in both directions, from its own
    int Facing = 7;  // a way: towards who looks at the board
    Stats Own{};     // with nothing lying on it

    int Life = 0, Power = 0;
    int MovesLeft = 0;  // 2 all, 1 only a sprint
    int AttacksLeft = 0, AttacksPerTurn = 1, PotionsLeft = 0;
    bool HasMoved = false;  // in this turn
    bool WasHit = false;
    bool WasRaised = false;  // this unit had fallen
    bool IsHidden = false;
    bool IsGone = false;
    bool Keeps = false;     // waits until somebody is in its reach, or it was hit
    bool IsChest = false;   // does nothing, and no victory needs it
    bool IsFriend = false;  // came for the player, or as a bystander who may join him: the player's turn
                            // waits for this unit
    int Until = -1;         // the turn in which a chest goes

    bool Stands() const { return Life > 0 && !IsGone && !IsHidden; }
    bool IsHero() const { return Hero != 0; }
    // Creatures are gone when they fall. Heroes lie there, also those whom the story lends to the player.
    bool LiesWhenFallen() const { return IsHero() || (Owner == Side::Player && !Class.empty()); }
    bool Covers(Tile tile) const {
        return tile.X >= At.X && tile.X < At.X + Size && tile.Y >= At.Y && tile.Y < At.Y + Size;
    }
    // Whether at most so many steps lead from some of this unit's tiles to some of this square.
    bool IsNear(Tile corner, int size, int steps) const {
        return corner.X < At.X + Size + steps && At.X < corner.X + size + steps &&
               corner.Y < At.Y + Size + steps && At.Y < corner.Y + size + steps;
    }
    bool IsNear(const Unit& other, int steps) const { return IsNear(other.At, other.Size, steps); }
    int StepsTo(Tile corner, int size) const {
        int steps = 1;
        while (!IsNear(corner, size, steps)) ++steps;
        return steps;
    }
    int StepsTo(const Unit& other) const { return StepsTo(other.At, other.Size); }
};

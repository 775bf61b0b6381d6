#pragma once
#include "battle/rules/Tile.h"

#include <map>
#include <string>

// The side that a unit fights for; None for bystanders.
enum class Side { Player, Enemy, None };
constexpr Side Other(Side side) {
    return side == Side::Player ? Side::Enemy : side == Side::Enemy ? Side::Player : side;
}

enum class Element { None = -1, Fire, Holy, Ice, Storm, Unholy };

struct Stats {
    int Life = 0;  // the most life that the unit can have
    int ArmorMelee = 0, ArmorMissile = 0;
    int DamageMelee = 0, DamageMissile = 0;
    int Range = 0, Reach = 0;
    int Move = 0, Sprint = 0;
    int Crit = 0;
    int PowerPerTurn = 0, PowerCost = 0;
    std::map<std::string, int> Effects{};  // by the letters of the card list: "na", "nto", "st", "cm" ...
    std::map<Element, char> Elements{};    // damage of an element: 'i' none, 'p' half, 'w' half more
    bool Has(const std::string& effect) const { return Effects.contains(effect); }
    bool operator==(const Stats&) const = default;
};

// A hero, creature, chest or bystander in a battle. Fallen units stay in the battle's list: heroes lie on
// their tile, chests stand open until the turn ends, creatures are gone.
struct Unit {
    int ID = 0;
    std::string Name{};
    std::string Key{};     // the unit's name in its level: "nib", "aldwen"
    std::string Kind{};    // "goblin", "fighter" ...
    std::string Figure{};  // the model that clients show, with its options
    std::string Class{};   // the letter of the class whose cards the unit plays; creatures may have none
    int Hero = 0;          // for a hero: his number in the list of heroes
    int Level = 1, Renown = 0;
    Side Owner = Side::Enemy;
    Tile At{};
    int Size = 1;    // covers Size x Size tiles; `At` is the one with the lowest X and Y
    int Facing = 7;  // a direction; 7 faces the player who looks at the board
    Stats Own{};     // its own values, without those of cards and the ground

    int Life = 0, Power = 0;
    int MovesLeft = 0;  // 2: walk and sprint, 1: only a sprint
    int AttacksLeft = 0, AttacksPerTurn = 1, PotionsLeft = 0;
    bool HasMoved = false;  // since the beginning of its side's latest turn
    bool WasHit = false;
    bool WasRaised = false;  // the unit had fallen and was brought back
    bool IsHidden = false;
    bool IsGone = false;
    bool Keeps = false;     // stays in its place until an enemy comes into its reach, or it was hit
    bool IsChest = false;   // does nothing, and need not fall for a victory
    bool IsFriend = false;  // can walk, and came on the player's side or as a bystander: clients count the
                            // unit among the player's fighters
    int Until = -1;         // the turn in which a chest falls to dust

    bool Stands() const { return Life > 0 && !IsGone && !IsHidden; }
    bool IsHero() const { return Hero != 0; }
    // Whether the unit stays on its tile when it falls: heroes do, also those who join the player for one
    // level.
    bool LiesWhenFallen() const { return IsHero() || (Owner == Side::Player && !Class.empty()); }
    bool Covers(Tile tile) const {
        return tile.X >= At.X && tile.X < At.X + Size && tile.Y >= At.Y && tile.Y < At.Y + Size;
    }
    // Whether the unit and a square of this size are at most `steps` steps apart.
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

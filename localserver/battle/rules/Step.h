#pragma once
#include "base/Json.h"
#include "battle/rules/Tile.h"
#include "battle/rules/Unit.h"

#include <optional>
#include <string>
#include <vector>

// One step of what a card does, or of a scene that changes the battle: {"give": "Dazed", "for": 1}.
struct Step {
    enum class Verb {
        Heal,
        Power,
        Draw,
        Discard,
        Recover,
        Fetch,
        Damage,
        Give,
        Lift,
        Push,
        Jump,
        Swap,
        Ready,
        Spawn,
        Ground,
        Break,
        Block,
        Leave,
        Sight
    };

    Verb Does = Verb::Heal;
    int Amount = 0;
    std::string What{};  // where it is no number: a state, a creature, a colour, "markers", "half dealt"
    std::string To{};    // "self", "allies", "enemies", "foe", "attacker", "fallen", "all"; else the target
    std::string If{};    // "kill", "still", "fire"
    std::string Of{};    // "harm", "help", "hand", "deck"
    int For = 0;         // turns of a state, rounds of a zone
    Element Kind = Element::None;
    std::optional<Tile> At{};
    Json More = Json::Object();  // "size", "near", "most", "more", "twice", "way", "but"

    // None for an object that does not begin with a verb of battles.
    static std::optional<Step> Read(const Json& authored);
    static std::vector<Step> ReadAll(const Json& authored);
    static Element ReadElement(const std::string& name);
};

// Who does a step, and what has led to it.
struct Cause {
    int By = 0;                  // a unit; 0 for a scene
    int Card = 0;                // a card in play, or the one that is played
    std::vector<int> Targets{};  // units
    std::optional<Tile> At{};
    int Foe = 0;    // who has struck, or was struck
    int Dealt = 0;  // damage
    bool HasKilled = false;
    Element Kind = Element::None;
};

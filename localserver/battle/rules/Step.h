#pragma once
#include "base/Json.h"
#include "battle/rules/Tile.h"
#include "battle/rules/Unit.h"

#include <optional>
#include <string>
#include <vector>

// One effect of a card or of a scene: {"give": "Dazed", "for": 1}.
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
    std::string What{};  // in place of the amount: a state, a creature, a colour, "markers", "half dealt" ...
    std::string To{};    // "self", "allies", "enemies", "foe", "attacker", "fallen"; else the target
    std::string If{};    // needs a "kill" by the attack, a unit that stood "still", or an attack with "fire"
    std::string Of{};    // cards that "harm" or "help"; or where the cards are or go: "hand", "deck", "play"
    int For = 0;         // turns of a state, rounds of a zone or of the dark
    Element Kind = Element::None;
    std::optional<Tile> At{};
    Json More = Json::Object();  // all other keys: "size", "near", "most", "more", "twice", "way" ...

    // None if the object's first key is no verb of this list.
    static std::optional<Step> Read(const Json& authored);
    static std::vector<Step> ReadAll(const Json& authored);
    static Element ReadElement(const std::string& name);
};

// Which unit and card cause a step, and what has happened before it.
struct Cause {
    int By = 0;                  // the acting unit; 0 if none acts, as in scenes and at night
    int Card = 0;                // a card in play, or the one that is played
    std::vector<int> Targets{};  // ids of units
    std::optional<Tile> At{};
    int Foe = 0;  // the other unit of the attack: its attacker or its target
    // The damage that the attack has done; for a card that a hit triggers, only the damage of that hit.
    int Dealt = 0;
    bool HasKilled = false;
    Element Kind = Element::None;
};

#pragma once
#include "base/Json.h"

#include <cstdint>

// What the server reads of a reward in the form of the world's files. Players' gifts, shelves and battles
// store rewards in that form, too, and replies pass on keys that this server does not read. So the JSON is
// kept. Each `switch` over the kind has no `default`: when you add a kind, the build names all places that
// lack it.
struct Reward {
    enum class Kind { None, Card, Hero, Gold, Gems, WarTokens, Pack, Crate };  // None: unknown to this server

    explicit Reward(const Json& authored);
    bool IsMoney() const;
    int Card() const { return Is == Kind::Card ? ID : 0; }  // the card's number; 0 for all other kinds

    Kind Is = Kind::None;
    int ID = 0;               // of the card or the hero
    std::int64_t Number = 0;  // of copies, or the amount of money
};

const char* CodeOf(Reward::Kind kind);  // the value of "t": "card", "goldw"

#pragma once
#include "base/Json.h"
#include "battle/rules/Witness.h"

// Where a scene is played: it sees what the battle does, and what only shows.
class Stage : public Witness {
  public:
    // An element as clients read it, with the ids of units. Without "t" it holds common keys for the element
    // that is open: "tlk", "ams", "WV". Cards are still numbers: of the card list, or, from Battle::FirstID
    // on, of one copy in this battle. Where there is more to say of a card it is an object like
    // {"card": 154, "n": 2, "c": 15}, a price in what the shop takes; what lies in a crate is listed as
    // rewards.
    virtual void Show(const Json& element) = 0;
};

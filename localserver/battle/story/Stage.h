#pragma once
#include "base/Json.h"
#include "battle/rules/Witness.h"

// Where a scene is played: it sees what the battle does, and what only shows.
class Stage : public Witness {
  public:
    // An element as clients read it, with the ids of units. Cards are still numbers: of the card list, or,
    // from Battle::FirstID on, of one copy in this battle.
    virtual void Show(const Json& element) = 0;
};

#pragma once
#include "base/Json.h"
#include "battle/rules/Witness.h"

// Receives what clients show of a battle: its events, and the elements of scenes.
class Stage : public Witness {
  public:
    // Shows an element in the form of clients, with the ids of units. Without "t" its keys are added to the
    // element before: "tlk", "ams", "WV". Cards are numbers: of the card list, or from Battle::FirstID on of
    // one copy in this battle. A card with more values is an object: {"card": 154, "n": 2, "c": 15}, where
    // "c" is its price. The content of a crate is a list of rewards.
    virtual void Show(const Json& element) = 0;
};

#pragma once
#include "base/Json.h"
#include "battle/rules/Witness.h"

// Receives what clients show of a battle: its events, and the elements of scenes.
class Stage : public Witness {
  public:
    // Shows an element in the form that clients read, with the ids of units in place of their names. If it
    // has no "t", its keys are added to the last element, or to a new one if a unit has just appeared. A card
    // is named by its number in the card list, or by the id of a copy in this battle, which is at least
    // Battle::FirstID. A card with a number "n" or a price "c" is an object, with the card's number as
    // "card". The content of a crate is a list of rewards.
    virtual void Show(const Json& element) = 0;
};

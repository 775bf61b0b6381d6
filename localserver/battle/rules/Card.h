#pragma once
#include "battle/rules/Unit.h"

#include <string>
#include <vector>

// One copy of a card in a battle.
struct Card {
    static constexpr int Stays = -1;

    int ID = 0;
    int Number = 0;  // the card's number in the card list
    bool IsUpgraded = false;
    Side Owner = Side::Player;
    std::string DrawnBy{};  // the name of the card that has drawn this one
    int Was = 0;            // for vengeance: the number of the fallen hero's card that it replaces
    bool WasUpgraded = false;

    // For a card in play.
    int On = -1;          // the unit that has the card
    int Expires = Stays;  // turns until the card goes; 0: at the end of this turn
    int Lasts = 0;        // the turns for which a step gave this state, if at least 2; else 0
    int Markers = 0;
    bool IsExhausted = false;  // its effect comes only once a turn, and has come in this one
    bool IsInactive = false;   // its condition is not met now
};

// The cards of one side that are not in play. The last one of the deck is drawn next.
struct Piles {
    static constexpr int BasicCards = 4;  // numbers 1 to 4 are the basic cards, which fill decks up
    std::vector<Card> Deck{}, Hand{}, Discarded{};
    int FilledUp = 0;              // the number of basic cards that were added to the deck
    std::map<int, int> Potions{};  // how many of each potion are left for this battle, by number
    std::map<int, int> Drunk{};    // how many of each potion were drunk in this battle
};

#pragma once
#include "battle/rules/Unit.h"

#include <string>
#include <vector>

// One copy of a card in a battle.
struct Card {
    static constexpr int Stays = -1;

    int ID = 0;
    int Number = 0;  // in the card list
    bool IsUpgraded = false;
    Side Owner = Side::Player;
    std::string DrawnBy{};  // the name of the card that has brought it into the hand
    int Was = 0;            // of vengeance: the card that somebody could play who has fallen
    bool WasUpgraded = false;

    // In play.
    int On = -1;  // the unit that it lies on
    int Expires = Stays;
    int Lasts = 0;  // of a state that was given for more than one turn: for how many
    int Markers = 0;
    bool IsExhausted = false;  // has acted in this turn
    bool IsInactive = false;   // its rule does not hold now
};

// The cards of one side that are not in play. The last one of the deck is drawn next.
struct Piles {
    static constexpr int BasicCards = 4;  // the numbers from 1 on, which fill a deck up in turn
    std::vector<Card> Deck{}, Hand{}, Discarded{};
    int FilledUp = 0;              // so many basic cards were added to the deck
    std::map<int, int> Potions{};  // by their number, how many are left for this battle
    std::map<int, int> Drunk{};    // in this battle
};

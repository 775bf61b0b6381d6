/*
 * Picks the cards that the active side gives up. Both forms of Discards only work out how many,
 * and Cheapest chooses them.
 */
#include "battle/opponent/Discards.h"

#include "battle/rules/Battle.h"
#include "battle/rules/Rulebook.h"

#include <algorithm>
#include <cstdlib>

namespace {

// The cards with the lowest power cost; among equals the oldest ones.
std::vector<int> Cheapest(const Battle& battle, int number, int except) {
    // A copy, so that erasing and sorting leave the battle's hand alone.
    std::vector<Card> hand = battle.Now().PilesOf(battle.Now().Active()).Hand;
    std::erase_if(hand, [except](const Card& card) { return card.ID == except; });
    std::ranges::stable_sort(hand, {}, [&](const Card& card) { return battle.Rules().Cards.Of(card).Power; });
    std::vector<int> discards;
    // A number of 0 or less gives no cards, and one above the hand's size gives the whole hand.
    for (const Card& card : hand)
        if (int(discards.size()) < number) discards.push_back(card.ID);
    return discards;
}

}  // namespace

std::vector<int> Discards(const Battle& battle, const CardRule& rule, int card) {
    const auto number = rule.Mods.find("d");
    return number == rule.Mods.end() ? std::vector<int>()
                                     : Cheapest(battle, std::atoi(number->second.c_str()), card);
}

std::vector<int> Discards(const Battle& battle) {
    const auto inHand = battle.Now().PilesOf(battle.Now().Active()).Hand.size();
    // The casts let a small hand give a negative number instead of wrapping around.
    return Cheapest(battle, int(inHand) - int(Battle::CardsKept), 0);
}

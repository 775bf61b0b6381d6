// Decks and hands, and the play of a card.
#include "battle/rules/Battle.h"
#include "battle/rules/Rulebook.h"
#include "battle/rules/Witness.h"

std::optional<std::string> Battle::WhyNotPlay(const Unit&, int) const {
    return "This card cannot be played.";
}

std::optional<std::string> Battle::WhyNotPlay(const Order& order) const {
    return WhyNotPlay(*_now.Find(order.Unit), order.Card);
}

std::optional<std::string> Battle::WhyNotDiscard(const Order&) const { return {}; }

void Battle::Play(const Order&, Witness&) {}

void Battle::Deal(Side, const Party&) {}

void Battle::Draw(Side, int, const std::string&) {}

void Battle::Discard(Side, const std::vector<int>&) {}

void Battle::Choose(int, Witness&) { _now.Offered.clear(); }

/*
 * Starts a battle, new or saved, brings parties into it and routes orders by their kind. WhyNot
 * and Do switch over the same kinds: the first finds a reason to refuse and changes nothing, the
 * second carries the order out without asking again.
 */
#include "battle/rules/Battle.h"

#include "battle/rules/Rulebook.h"
#include "battle/rules/Step.h"
#include "battle/rules/Witness.h"

#include <algorithm>
#include <stdexcept>

Battle::Battle(const Rulebook& rules, Board ground, std::uint64_t seed) : _rules(rules) {
    _now.Ground = std::move(ground);
    _now.Chance.Seed = seed;
    _now.NextID = FirstID;
}

Battle::Battle(const Rulebook& rules, const Json& saved) : _rules(rules), _now(saved) {}

void Battle::Join(Side side, const Party& party, const std::vector<Tile>& places) {
    if (side == Side::Player) _now.AtHome = party.AtHome;
    for (std::size_t i = 0; i < party.Members.size(); ++i) {
        Unit hero = party.Members[i].Hero;
        hero.Owner = side;
        hero.Power = FirstPower;
        // Members beyond the given places keep the tile that their hero came with.
        if (i < places.size()) hero.At = places[i];
        Add(std::move(hero), party.Members[i].Worn);
    }
    // Dealing has to follow the loop, since BasicsFor picks basic cards by the units that the side
    // has in the battle.
    Deal(side, party);
}

Unit& Battle::Get(int unit) {
    const auto found = std::ranges::find(_now.Units, unit, &Unit::ID);
    if (found == _now.Units.end()) throw std::out_of_range("no unit " + std::to_string(unit));
    return *found;
}

std::optional<std::string> Battle::WhyNot(const Order& order) const {
    switch (order.Does) {
        case Order::Kind::Move:
            return WhyNotMove(order);
        case Order::Kind::Melee:
        case Order::Kind::Shot:
            return WhyNotStrike(order);
        case Order::Kind::Card:
            return WhyNotPlay(order);
        case Order::Kind::EndTurn:
            return WhyNotDiscard(order);
    }
    return {};
}

void Battle::Do(const Order& order, Witness& witness) {
    switch (order.Does) {
        case Order::Kind::Move:
            Move(order, witness);
            break;
        case Order::Kind::Melee:
        case Order::Kind::Shot:
            Strike({order.Unit, Get(order.Unit).At, order.At, order.Does == Order::Kind::Shot}, order,
                   witness);
            break;
        case Order::Kind::Card:
            Play(order, witness);
            break;
        case Order::Kind::EndTurn:
            EndTurn(order, witness);
            break;
    }
    // An order of any kind may change what the conditions of cards in play depend on, so they are
    // checked once it is complete.
    CheckConditions();
}

// Cards in play, and the ground: what they add, what they wait for, and when they go.
#include "battle/rules/Battle.h"
#include "battle/rules/Rulebook.h"
#include "battle/rules/Witness.h"

Stats Battle::StatsOf(const Unit& unit) const { return unit.Own; }

void Battle::Lay(int, int, int, const Cause&) {}

void Battle::Leave(int card) {
    std::erase_if(_now.InPlay, [card](const Card& one) { return one.ID == card; });
}

void Battle::Trigger(const std::string&, int, const Cause&, Witness&) {}

void Battle::CountDown(Side, bool) {}

void Battle::StandOnZones(Side, Witness&) {}

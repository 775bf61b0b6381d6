// Steps, pushes, and what is in reach.
#include "battle/rules/Battle.h"
#include "battle/rules/Witness.h"

std::map<Tile, Path> Battle::PathsOf(const Unit&) const { return {}; }

std::optional<std::string> Battle::WhyNotMove(const Order&) const { return "Nobody can go there."; }

void Battle::Move(const Order&, Witness&) {}

void Battle::Push(int, int, int, Witness&) {}

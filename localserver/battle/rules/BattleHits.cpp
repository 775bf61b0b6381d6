// Blows, and what they do to those who are struck.
#include "battle/rules/Battle.h"
#include "battle/rules/Step.h"
#include "battle/rules/Witness.h"

std::vector<int> Battle::TargetsOf(const Swing&) const { return {}; }

double Battle::ExpectedDamage(const Swing&, const Unit&) const { return 0; }

std::optional<std::string> Battle::WhyNotStrike(const Order&) const { return "Nobody is in reach."; }

void Battle::Strike(const Swing&, const Order&, Witness&) {}

void Battle::Hurt(int, int, const Cause&, Witness&) {}

void Battle::Heal(int, int) {}

void Battle::Fall(int, Witness&) {}

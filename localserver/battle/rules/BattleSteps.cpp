// What a step of a card or a scene does.
#include "battle/rules/Battle.h"
#include "battle/rules/Step.h"
#include "battle/rules/Witness.h"

void Battle::Act(const Step&, const Cause&, Witness&) {}

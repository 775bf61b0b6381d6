/*
 * Goes through the active side's units and returns the first order found: a strike, then help,
 * then a walk. A truce or a round without any order ends in discards.
 */
#include "battle/opponent/Judgement.h"

#include "battle/opponent/Approach.h"
#include "battle/opponent/Discards.h"
#include "battle/opponent/Help.h"
#include "battle/opponent/Strikes.h"
#include "battle/rules/Battle.h"

#include <algorithm>

namespace Judgement {

Order Next(const Battle& battle) {
    if (battle.Now().IsTruce) return {.Discards = Discards(battle)};
    std::vector<std::pair<int, const Unit*>> units;  // sorted by range, the longest first
    for (const Unit& unit : battle.Now().Units)
        if (unit.Stands() && unit.Owner == battle.Now().Active() && !unit.IsChest)
            units.emplace_back(-battle.StatsOf(unit).Range, &unit);
    // Ranges are negated, so ascending order puts the longest first; equals keep the battle's
    // order.
    std::ranges::stable_sort(units, {}, &std::pair<int, const Unit*>::first);

    for (const auto& [range, unit] : units) {
        if (auto strike = Strikes(battle, *unit).Best(); strike && !battle.WhyNot(*strike)) return *strike;
        if (auto help = Help(battle, *unit)) return *help;
        // Such a unit may strike or help, but is not sent towards enemies until it was hit.
        if (unit->Keeps && !unit->WasHit) continue;
        if (auto walk = Approach(battle, *unit)) return *walk;
    }
    return {.Discards = Discards(battle)};
}

}  // namespace Judgement

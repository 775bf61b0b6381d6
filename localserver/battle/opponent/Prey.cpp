/*
 * Collects the standing enemies, then drops those whom neither a melee blow nor, for a unit with
 * range, a shot would hurt.
 */
#include "battle/opponent/Prey.h"

#include "battle/rules/Battle.h"

#include <algorithm>

Prey::Prey(const Battle& battle, const Unit& by) {
    for (const Unit& unit : battle.Now().Units)
        if (unit.Stands() && !unit.IsChest && unit.Owner == Other(by.Owner)) Enemies.push_back(&unit);
    const bool shoots = battle.StatsOf(by).Range > 0;
    const auto hurts = [&](const Unit& enemy, bool isShot) {
        return battle.ExpectedDamage({.By = by.ID, .From = by.At, .IsShot = isShot}, enemy) >= LeastBlow;
    };
    const auto isSafe = [&](const Unit* enemy) {
        return !hurts(*enemy, false) && !(shoots && hurts(*enemy, true));
    };
    // Without enemies this is false. If all are safe, none is erased, so the full list remains.
    CanBeHurt = !std::ranges::all_of(Enemies, isSafe);
    if (CanBeHurt) std::erase_if(Enemies, isSafe);
}

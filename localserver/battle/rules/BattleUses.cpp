// Whether a card would have an effect. Clients check the same before they offer the card.
#include "battle/rules/Battle.h"
#include "battle/rules/Rulebook.h"

#include <algorithm>

namespace {

using Use = CardRule::Use;

// An empty text means that this use would have an effect on the unit; otherwise it is the reason
// why not.
std::string WhyNone(Use use, const Battle& battle, const Unit& unit) {
    const BattleState& now = battle.Now();
    switch (use) {
        case Use::Hurt: {
            const Stats stats = battle.StatsOf(unit);
            // Full life is tested first, so an unhurt unit gets that reason even when it is also
            // "sick".
            if (unit.Life >= stats.Life) return "Hero is not hurt";
            return stats.Has("sick") ? "Poisoned: cannot be healed" : "";
        }
        case Use::Power:
            return unit.Power < Battle::MostPower ? "" : "Mana is full";
        case Use::Pile:
            return now.PilesOf(unit.Owner).Discarded.empty() ? "Discard pile is empty" : "";
        case Use::Harm:
        case Use::Help: {
            const auto canLift = [&](const Card& card) {
                return card.On == unit.ID && battle.CanLift(card, use == Use::Harm);
            };
            return std::ranges::any_of(now.InPlay, canLift) ? "" : "Nothing to remove";
        }
        case Use::Things:
            // The same border of one tile around the unit that a Break step clears; one obstacle
            // in it is enough.
            for (int x = unit.At.X - 1; x <= unit.At.X + unit.Size; ++x)
                for (int y = unit.At.Y - 1; y <= unit.At.Y + unit.Size; ++y)
                    if (now.Ground.ObstacleAt({x, y})) return "";
            return battle.ChestsBeside(unit).empty() ? "Nothing next to the hero to break" : "";
    }
    return "";
}

}  // namespace

// Chests of the other side only. The check of a card and the Break step both use this list, so a
// card is offered for the chests it would open.
std::vector<int> Battle::ChestsBeside(const Unit& unit) const {
    std::vector<int> chests;
    for (const Unit& other : _now.Units)
        if (other.IsChest && other.Stands() && other.Owner == Other(unit.Owner) && other.IsNear(unit, 1))
            chests.push_back(other.ID);
    return chests;
}

// One use that works on one meant unit is enough, and the result is then empty; it is also empty
// for a rule without uses. Otherwise the first reason found is given. For a card for all allies, a
// healthy hero next to a hurt one is therefore no obstacle.
std::optional<std::string> Battle::WhyNoUse(const CardRule& rule, const Unit& unit) const {
    std::optional<std::string> first;
    for (const Unit& other : _now.Units) {
        const bool isMeant =
            other.ID == unit.ID || (rule.IsForAllAllies && other.Stands() && other.Owner == unit.Owner);
        for (const Use use : isMeant ? rule.Uses : std::vector<Use>()) {
            const std::string reason = WhyNone(use, *this, other);
            if (reason.empty()) return {};
            if (!first) first = reason;
        }
    }
    return first;
}

// Explains why a card has no target at all, from the units of the side it aims at.
std::string Battle::WhyNobody(const CardRule& rule, Side side) const {
    if (rule.Uses.empty()) return "No targets in range";
    const bool isForEnemies = rule.Target == CardRule::Aims::Enemy;
    std::string first;
    for (const Unit& unit : _now.Units) {
        if (!unit.Stands() || unit.Owner != (isForEnemies ? Other(side) : side)) continue;
        const auto reason = WhyNoUse(rule, unit);
        // The card would work on this unit, so only sight or distance can be what is missing.
        if (!reason) return isForEnemies ? "Nothing to remove in sight" : "No ally in sight needs it";
        // For allies only the reason of a hurt one is kept. If all are healthy the answer is "No
        // ally is hurt", but a hurt ally that is "sick" gives the reason that it cannot be healed.
        if (first.empty() && (isForEnemies || unit.Life < StatsOf(unit).Life)) first = *reason;
    }
    return !first.empty() ? first : isForEnemies ? "No targets in range" : "No ally is hurt";
}

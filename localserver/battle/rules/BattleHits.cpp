// Attacks, damage and healing, and what happens when a unit falls.
#include "battle/rules/Aim.h"
#include "battle/rules/Battle.h"
#include "battle/rules/Rulebook.h"
#include "battle/rules/Step.h"
#include "battle/rules/Witness.h"

#include <algorithm>
#include <cstdlib>
#include <utility>

namespace {

constexpr int FirstVengeance = 31;  // the card that replaces common cards; those for higher rarities follow

// Rounds up, so 5 gives 3 and 1 stays 1: halving alone does not bring damage above 0 down to
// nothing.
int HalfOf(int damage) { return (damage + 1) / 2; }

// The values of an attack on one target, before the dice are rolled.
struct Blow {
    int Damage = 0;  // of the attacker and the card; the dice add or take off up to `Spread`
    int Spread = 1;
    int More = 0;  // the card's additional damage against this target
    int Crit = 0;  // chance of a critical hit, in twentieths
    int Armor = 0;
    Element Kind = Element::None;
    char Outcome = ' ';

    // The order of the steps sets the result: additional damage, then the critical half, then the
    // element, and armor last. With damage 5, nothing more, a critical hit, outcome 'w' and armor
    // 3 this gives 5 + 3 = 8, 8 + 4 = 12, and 12 - 3 = 9.
    Hit Land(int damage, bool isCritical) const {
        Hit hit{.IsCritical = isCritical, .Kind = Kind, .Outcome = Outcome};
        damage += More;
        if (isCritical) damage += HalfOf(damage);
        // The hit's `More` holds only what the element adds here, not the blow's own `More`, which
        // is already part of the damage.
        if (Outcome == 'w') damage += hit.More = HalfOf(damage);
        if (Outcome == 'p') damage = HalfOf(damage);
        // Armor below 0 raises the damage, but outcome 'i' gives 0 whatever the armor.
        hit.Damage = Outcome == 'i' ? 0 : std::max(damage - Armor, 0);
        hit.IsDeflected = hit.Damage == 0;
        return hit;
    }
};

// An element without an entry gives a blank, for which Land changes nothing.
char OutcomeOf(Element kind, const Stats& target) {
    const auto outcome = target.Elements.find(kind);
    return outcome == target.Elements.end() ? ' ' : outcome->second;
}

// A rule with "per" pays for each standing enemy near the tile the swing comes from, so three of
// them with "times" 2 add 6. Other rules look only at the target and pay a fixed amount if it
// bears the named card.
int MoreOf(const Battle& battle, const Json& more, const Swing& swing, const Unit& by, const Unit& target) {
    const BattleState& now = battle.Now();
    if (more.Has("per"))
        return int(more["times"].Int(1) * std::ranges::count_if(now.Units, [&](const Unit& unit) {
                       return unit.Stands() && unit.Owner == Other(by.Owner) && !unit.IsChest &&
                              unit.IsNear(swing.From, by.Size, int(more["near"].Int()));
                   }));
    const int state = battle.Rules().Cards.NumberOf(more["if"].Text());
    // Several copies of the card on the target pay no more than one.
    const bool hasIt = std::ranges::any_of(
        now.InPlay, [&](const Card& card) { return card.On == target.ID && card.Number == state; });
    return hasIt ? int(more["is"].Int()) : 0;
}

// Blocking is counted as armor before the blow lands, whereas the other steps of "struck" cards
// run afterwards in Answer. The amounts of all block steps on the target add up.
int BlocksOf(const Battle& battle, const Unit& target) {
    int blocks = 0;
    for (const Card& card : battle.Now().InPlay) {
        if (card.On != target.ID) continue;
        const CardRule& rule = battle.Rules().Cards.Of(card);
        const auto struck = rule.On.find("struck");
        // A card that works once stops blocking when Trigger has marked it as exhausted.
        if (struck == rule.On.end() || (rule.IsOnce && card.IsExhausted)) continue;
        for (const Step& step : struck->second)
            if (step.Does == Step::Verb::Block) blocks += step.Amount;
    }
    return blocks;
}

Blow BlowOf(const Battle& battle, const Swing& swing, const Unit& by, const Unit& target) {
    const Stats own = battle.StatsOf(by), other = battle.StatsOf(target);
    const auto of = [&](const Stats& stats) {
        // An attack by card takes the better of the two damage values, even for a shot; only the
        // armor still depends on `IsShot`.
        if (swing.With) return std::max(stats.DamageMelee, stats.DamageMissile);
        return swing.IsShot ? stats.DamageMissile : stats.DamageMelee;
    };
    // The spread comes from the unit's own damage without the cards in play: 12 gives 2, and
    // anything below 10 gives 1.
    Blow blow{.Damage = of(own), .Spread = std::max(of(by.Own) / 5, 1), .Crit = own.Crit};
    blow.Armor = swing.IsShot ? other.ArmorMissile : other.ArmorMelee;
    if (swing.With) {
        const CardRule& card = *swing.With;
        blow.Damage += card.AttackValue;
        if (card.Hits.Has("more")) blow.More = MoreOf(battle, card.Hits["more"], swing, by, target);
        // "bare" makes the critical hit certain only if the armor is 0 or less, and otherwise
        // leaves the attacker's own chance. It has to be tested before "pierce" lowers the armor.
        if (card.Hits["crit"].Text() == "bare" ? blow.Armor <= 0 : card.Hits.Has("crit"))
            blow.Crit = Battle::SidesOfCrit;
        if (card.Hits.Has("pierce")) blow.Armor = std::min(blow.Armor, 0);  // armor below 0 still adds damage
        if (const auto kind = card.Mods.find("ed"); kind != card.Mods.end())
            blow.Kind = Element(std::atoi(kind->second.c_str()));
    }
    blow.Outcome = OutcomeOf(blow.Kind, other);
    // Added after "bare" and "pierce" have been dealt with, so that neither of them looks past a
    // block.
    blow.Armor += BlocksOf(battle, target);
    return blow;
}

}  // namespace

std::vector<int> Battle::TargetsOf(const Swing& swing) const {
    const Unit* by = _now.Find(swing.By);
    return by ? Aim(*this, *by, swing.IsShot, swing.With).Targets(swing.From, swing.At) : std::vector<int>();
}

// Lands the blow for each value the damage dice can give and averages the results, weighing
// critical and plain hits by their chance. Damage 6 with spread 1 is tried as 5, 6 and 7. The
// attacker has to be in the battle.
double Battle::ExpectedDamage(const Swing& swing, const Unit& target) const {
    const Blow blow = BlowOf(*this, swing, *_now.Find(swing.By), target);
    const double critical = double(std::clamp(blow.Crit, 0, SidesOfCrit)) / SidesOfCrit;
    double sum = 0;
    for (int damage = blow.Damage - blow.Spread; damage <= blow.Damage + blow.Spread; ++damage)
        sum += critical * blow.Land(std::max(damage, 1), true).Damage +
               (1 - critical) * blow.Land(std::max(damage, 1), false).Damage;
    return sum / (2 * blow.Spread + 1);
}

// An empty result means that the attack is allowed. WhyNotUse has to come first, as the next line
// takes the unit for granted.
std::optional<std::string> Battle::WhyNotStrike(const Order& order) const {
    if (auto reason = WhyNotUse(order.Unit)) return reason;
    const Unit& by = *_now.Find(order.Unit);
    const Unit* target = _now.Find(order.Target);
    if (by.AttacksLeft < 1) return "No attacks left";
    if (!target || !target->Stands()) return "There is no target to attack";
    if (target->Owner != Other(by.Owner)) return "This is not an enemy";
    // These stats include the cards in play, so a card can also keep its bearer from being
    // attacked.
    const Stats stats = StatsOf(*target);
    if (stats.Has("na") || stats.Has("nt") || stats.Has("nto")) return target->Name + " cannot be attacked";
    const std::vector<int> targets =
        TargetsOf({.By = by.ID, .From = by.At, .IsShot = order.Does == Order::Kind::Shot});
    if (std::ranges::find(targets, order.Target) != targets.end()) return {};
    return order.Does == Order::Kind::Shot ? "Out of range or out of sight" : "Target is not adjacent";
}

// Rolls the hits on all targets first, shows them to the witness, then takes the life, and only
// then lets cards answer. No card can therefore change a hit of the same strike. The returned
// cause tells what was dealt and whether a unit was killed.
Cause Battle::Strike(const Swing& swing, const Order& order, Witness& witness) {
    using enum CardRule::Attacks;
    // These attacks meet only the ordered target. Other card attacks get their targets from Aim.
    const bool isAtOne = !swing.With || swing.With->Attack == Melee || swing.With->Attack == Range;
    const std::vector<int> targets = isAtOne ? std::vector{order.Target} : TargetsOf(swing);
    Unit& by = Get(swing.By);
    Attack attack{.By = by.ID, .IsShot = swing.IsShot, .At = swing.At};
    Cause cause{.By = by.ID, .Card = order.Card, .Targets = targets, .At = swing.At};
    int chance = 0;
    for (const int target : targets) {
        const Blow blow = BlowOf(*this, swing, by, Get(target));
        // The damage dice are rolled once, for the first target, and count for all; the critical
        // hit is rolled for each target. Damage and spread depend only on the attacker and the
        // card, so sharing the roll fits every target.
        if (attack.Hits.empty()) chance = _now.Chance.Roll(2 * blow.Spread + 1) - blow.Spread;
        attack.Damage = std::max(blow.Damage + chance, 1);
        attack.Hits.push_back(blow.Land(attack.Damage, _now.Chance.Roll(SidesOfCrit) < blow.Crit));
        attack.Hits.back().Target = target;
        cause.Kind = blow.Kind;
    }
    witness.Strikes(attack);
    // Attacking also cuts the moves left to at most 1: 4 become 1, and 0 stays 0.
    --by.AttacksLeft;
    by.MovesLeft = std::min(by.MovesLeft, 1);
    if (const int way = WayTo(by.At, swing.At); way != NoWay) by.Facing = way;
    for (const Hit& hit : attack.Hits) {
        Get(hit.Target).Life -= hit.Damage;
        Get(hit.Target).WasHit = true;
        cause.Dealt += hit.Damage;
    }
    Answer(attack, cause, witness);
    return cause;
}

// Triggers the cards that wait for an attack or a hit, on the attacker and on each target, and lets targets
// without life fall.
void Battle::Answer(const Attack& attack, Cause& cause, Witness& witness) {
    Trigger("attack", attack.By, cause, witness);
    for (const Hit& hit : attack.Hits) {
        // Each target gets its own copy, so that its foe and damage do not carry over to the next
        // target or into the caller's cause.
        Cause struck = cause;
        struck.Targets = {hit.Target};
        struck.Foe = hit.Target;
        struck.Dealt = hit.Damage;
        if (hit.Damage > 0) Trigger("hit", attack.By, struck, witness);
        // The roles are swapped for the target's cards: the target now acts, and the attacker is
        // its foe and only target. These cards are triggered even if the hit dealt no damage.
        struck.By = hit.Target;
        struck.Targets = {struck.Foe = attack.By};
        Trigger("struck", hit.Target, struck, witness);
        // Comes after "struck", so a unit's cards still answer the blow that took its last life.
        if (Get(hit.Target).Life <= 0) Fall(hit.Target, witness);
        // Asked after Fall, because the unit may have been kept alive there. Broken chests do not
        // count as kills.
        cause.HasKilled |= !Get(hit.Target).Stands() && !Get(hit.Target).IsChest;
    }
}

// Deals damage outside of a strike: the element counts, but neither armor nor critical hits do.
// Damage of 3 becomes 5 with outcome 'w' and 2 with 'p'.
void Battle::Hurt(int unit, int damage, const Cause& cause, Witness& witness) {
    if (!Get(unit).Stands()) return;
    const char outcome = OutcomeOf(cause.Kind, StatsOf(Get(unit)));
    if (outcome == 'w') damage += HalfOf(damage);
    if (outcome == 'p') damage = HalfOf(damage);
    if (outcome == 'i' || damage <= 0) return;
    witness.IsHurt(Get(unit), damage, cause.Kind);
    Get(unit).Life -= damage;
    Get(unit).WasHit = true;
    if (Get(unit).Life <= 0) Fall(unit, witness);
}

void Battle::Heal(int unit, int life) {
    Unit& healed = Get(unit);
    if (healed.Life <= 0 || life <= 0) return;  // healing does not bring fallen units back
    const Stats stats = StatsOf(healed);
    // Stops at the unit's present maximum, but does not lower life that is already above it. With
    // a maximum of 10, healing 5 turns 7 into 10 and leaves 12 as it is.
    if (!stats.Has("sick")) healed.Life = std::max(healed.Life, std::min(stats.Life, healed.Life + life));
}

void Battle::Fall(int unit, Witness& witness) {
    // Cards get their turn before the unit goes. If they leave it with life above 0, the fall is
    // called off.
    Trigger("ally falls", unit, {.Targets = {unit}}, witness);
    Unit& fallen = Get(unit);
    if (fallen.Life > 0) return witness.Stays(fallen);
    // Such a unit stays in the list of units, and its owner's hand is checked for cards that
    // nobody can play any more.
    if (fallen.LiesWhenFallen()) {
        for (Card& card : _now.PilesOf(fallen.Owner).Hand) Avenge(card);
        return;
    }
    if (fallen.IsChest) return;  // a broken chest stands open until the turn ends
    Remove(unit);
}

// Replaces a card only if its owner has heroes of the card's class in this battle and none of them
// stands. A card whose class has no hero here stays as it is.
void Battle::Avenge(Card& card) const {
    const CardRule& rule = _rules.Cards.Of(card);
    const auto couldPlay = [&](const Unit& unit) {
        return unit.IsHero() && unit.Owner == card.Owner && unit.Class == rule.Class;
    };
    const auto canPlay = [&](const Unit& unit) { return couldPlay(unit) && unit.Stands(); };
    if (std::ranges::none_of(_now.Units, couldPlay) || std::ranges::any_of(_now.Units, canPlay)) return;
    // A card of rarity 2 becomes number 33. Its old number and upgrade are kept in `Was` and
    // `WasUpgraded`, as the new card is not upgraded.
    card.Was = std::exchange(card.Number, FirstVengeance + rule.Rarity);
    card.WasUpgraded = std::exchange(card.IsUpgraded, false);
}

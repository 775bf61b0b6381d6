// Cards in play and zones on the ground: what they add, what triggers them, and when they go.
#include "battle/rules/Battle.h"
#include "battle/rules/Rulebook.h"
#include "battle/rules/Witness.h"

#include <algorithm>
#include <cstdlib>

namespace {

constexpr int ArmorOfZone = 2, BurnsOfZone = 3, HealsOfZone = 4;
constexpr int FirstMarkers = 2;

// `stats` is the running total, while `own` stays the unit's unchanged stats. The test for an
// attack has to use `own`, as the total may have been changed by cards before.
void AddTo(Stats& stats, const Stats& more, const Stats& own) {
    constexpr int Stats::*Plain[] = {&Stats::Life,  &Stats::ArmorMelee,   &Stats::ArmorMissile,
                                     &Stats::Range, &Stats::Move,         &Stats::Sprint,
                                     &Stats::Crit,  &Stats::PowerPerTurn, &Stats::PowerCost};
    for (const auto field : Plain) stats.*field += more.*field;
    // A unit without a melee or missile attack gets none from a card.
    for (const auto field : {&Stats::DamageMelee, &Stats::DamageMissile})
        if (own.*field != 0) stats.*field += more.*field;
    // Effects add up over all cards, but for an element the card added last replaces the outcome,
    // including the unit's own.
    for (const auto& [letters, value] : more.Effects) stats.Effects[letters] += value;
    for (const auto& [element, outcome] : more.Elements) stats.Elements[element] = outcome;
}

// Two rectangles overlap if each begins before the other ends, on both axes. A unit of size 2 at X
// 3 covers 3 and 4, so a zone that begins at X 5 does not touch it.
bool LiesUnder(const Zone& zone, const Unit& unit) {
    return unit.At.X < zone.At.X + zone.Width && zone.At.X < unit.At.X + unit.Size &&
           unit.At.Y < zone.At.Y + zone.Height && zone.At.Y < unit.At.Y + unit.Size;
}

// Whether the card's condition about units nearby is met, if it has one. A unit counts once for each of its
// tiles.
bool Holds(const CardRule& rule, const Unit& unit, const BattleState& now) {
    const auto condition = rule.Mods.find("sr");
    if (condition == rule.Mods.end()) return true;
    const std::string& code = condition->second;
    // Distance is measured between the `At` tiles of both units, whatever their sizes, and
    // diagonal steps count as one.
    const int steps = code == "001" ? 2 : 1;
    int around = 0;
    for (const Unit& other : now.Units)
        if (other.ID != unit.ID && other.Stands() && other.Owner != Side::None && !other.IsChest &&
            std::abs(other.At.X - unit.At.X) <= steps && std::abs(other.At.Y - unit.At.Y) <= steps &&
            (code != "002" || other.Owner != unit.Owner))
            around += other.Size * other.Size;
    // Code "002" wants more than one enemy tile nearby, so two small enemies meet it, and so does
    // a single one of size 2, which counts 4. The other codes want no unit of either side around.
    return code == "002" ? around > 1 : around == 0;
}

}  // namespace

// Works out the stats afresh on each call from the unit's own stats, the cards on it and the zones
// under it. Nothing is written back to the unit, so a bonus ends as soon as its card or zone is
// gone.
Stats Battle::StatsOf(const Unit& unit) const {
    Stats stats = unit.Own;
    // Only the unit's own range is limited by the dark; what cards add is not.
    if (_now.Sight > 0) stats.Range = std::min(stats.Range, _now.Sight);
    for (const Card& card : _now.InPlay) {
        if (card.On != unit.ID) continue;
        const CardRule& rule = _rules.Cards.Of(card);
        // Asks for the condition itself instead of reading `IsInactive`, so the answer fits the
        // present positions even if CheckConditions has not run since a move.
        if (Holds(rule, unit, _now)) AddTo(stats, rule.While, unit.Own);
    }
    for (const auto& [name, zone] : _now.Ground.Zones())
        if (zone.Colour == 'b' && LiesUnder(zone, unit)) {
            // Added for each such zone, so a unit that touches two of them gets 4.
            stats.ArmorMelee += ArmorOfZone;
            stats.ArmorMissile += ArmorOfZone;
        }
    // Limited only after everything has been added, so that the order of cards does not matter.
    // Armor is left out, because armor below 0 adds damage to a hit.
    for (const auto field : {&Stats::DamageMelee, &Stats::DamageMissile, &Stats::Range, &Stats::Move,
                             &Stats::Sprint, &Stats::Crit})
        stats.*field = std::max(stats.*field, 0);
    stats.Crit = std::min(stats.Crit, SidesOfCrit);
    return stats;
}

void Battle::Lay(int number, int unit, int turns, const Cause& cause) {
    const CardRule& rule = _rules.Cards.Of(number);
    if (rule.Number == 0) return;
    // Turns above 0 replace the duration in the card's rule, and only more than one turn is noted
    // in `Lasts`. Turns of 3 give 3 and 3, 1 gives 1 and 0, and 0 gives the rule's own duration
    // and 0.
    const int expires = turns > 0 ? turns : rule.Expires, lasts = turns > 1 ? turns : 0;
    const auto same = std::ranges::find_if(
        _now.InPlay, [&](const Card& card) { return card.On == unit && card.Number == number; });
    // A state that is already on the unit is renewed, not laid twice. The longer duration wins,
    // and one that stays beats any number of turns.
    if (rule.Type == CardType::State && same != _now.InPlay.end()) {
        if (same->Expires == Card::Stays || expires == Card::Stays)
            same->Expires = Card::Stays, same->Lasts = 0;
        else if (expires > same->Expires)
            same->Expires = expires, same->Lasts = lasts;
        // Another helping makes the state stronger by one marker, but a state without markers
        // stays without.
        if (same->Markers > 0) ++same->Markers;
        return;
    }
    // A state belongs to neither side's deck.
    Card card{.ID = NewID(), .Number = number, .Owner = Side::None, .On = unit};
    card.Expires = expires;
    card.Lasts = lasts;
    // The markers of a harmful state are its damage.
    if (rule.Type == CardType::State && !rule.On.empty()) card.Markers = FirstMarkers + GrowthOf(cause);
    ShowTurns(card);
    _now.InPlay.push_back(std::move(card));
}

// A "nature" card counts its turns in markers, which clients show over the unit.
void Battle::ShowTurns(Card& card) const {
    if (_rules.Cards.Of(card).Type == CardType::Nature) card.Markers = std::max(card.Expires, 0);
}

void Battle::Leave(int card) {
    const auto found = std::ranges::find(_now.InPlay, card, &Card::ID);
    if (found == _now.InPlay.end()) return;
    // Copied before the erasing, which makes `found` invalid. The copy leaves out the bearer,
    // turns and markers, so the card reaches the discarded pile fresh.
    const Card left{
        .ID = found->ID, .Number = found->Number, .IsUpgraded = found->IsUpgraded, .Owner = found->Owner};
    _now.InPlay.erase(found);
    // Only abilities that belong to a side go back to its cards; anything else is simply gone.
    if (_rules.Cards.Of(left).Type == CardType::Ability && left.Owner != Side::None)
        _now.PilesOf(left.Owner).Discarded.push_back(left);
}

void Battle::LeaveAll(int card) {
    const auto first = std::ranges::find(_now.InPlay, card, &Card::ID);
    if (first == _now.InPlay.end()) return;
    // Only one copy leaves each unit. A second copy on the same unit stays until it expires.
    std::map<int, int> same;
    // Notes the first copy on each unit. For the bearer of the given card, the line after the loop
    // puts in that very card instead.
    for (const Card& other : _now.InPlay)
        if (other.Number == first->Number) same.try_emplace(other.On, other.ID);
    same[first->On] = card;
    // The ids are gathered beforehand, because Leave takes cards out of the list that was
    // searched.
    for (const auto& [bearer, one] : same) Leave(one);
}

// Runs the steps of the cards in play that wait for this event. An id that belongs to no unit
// makes it an event of the whole active side.
void Battle::Trigger(const std::string& event, int unit, const Cause& cause, Witness& witness) {
    const Unit* witnessed = _now.Find(unit);
    // Cards on the unit itself are meant even if it no longer stands. Those on others need a
    // standing bearer, and for an event of one unit they answer only the fall of an ally. Each
    // card in play has to lie on a unit that is still in the battle, since the bearer is used
    // without a check.
    const auto isMeant = [&](const Card& card) {
        const Unit& bearer = *_now.Find(card.On);
        if (card.On == unit) return true;
        if (!bearer.Stands()) return false;
        return witnessed ? event == "ally falls" && bearer.Owner == witnessed->Owner
                         : bearer.Owner == _now.Active();
    };
    std::vector<int> waiting;  // ids, as each of the cards may remove others
    for (const Card& card : _now.InPlay)
        if (_rules.Cards.Of(card).On.contains(event) && isMeant(card)) waiting.push_back(card.ID);

    for (const int id : waiting) {
        // Looked up again by id, because the steps of a card before it may have removed this one
        // or moved the list.
        const auto card = std::ranges::find(_now.InPlay, id, &Card::ID);
        if (card == _now.InPlay.end()) continue;
        const CardRule& rule = _rules.Cards.Of(*card);
        if (rule.IsOnce && card->IsExhausted) continue;
        Cause own = cause;
        own.Card = id;
        // Without a given actor or target, the card's bearer takes that part.
        if (own.By == 0) own.By = card->On;
        if (own.Targets.empty()) own.Targets = {card->On};
        const std::vector<Step>& steps = rule.On.at(event);
        // A card that begins by leaving is not shown as triggered. The rule needs at least one
        // step for an event it lists.
        if (steps.front().Does != Step::Verb::Leave) witness.Triggers(*card);
        // Marked before the steps run, so that a card that works once cannot be set off again by
        // its own steps.
        card->IsExhausted = rule.IsOnce;
        for (const Step& step : steps) Act(step, own, witness);
    }
}

// Serves two calls: one for harmful cards and one for the rest, so that each card counts down in
// only one of them. The card "Unbalanced" counts with the harmless ones even if its rule calls it
// harmful.
void Battle::CountDown(Side side, bool harmful) {
    const int unbalanced = _rules.Cards.NumberOf("Unbalanced");
    std::vector<int> over;
    for (Card& card : _now.InPlay) {
        if (!harmful) card.IsExhausted = false;
        if (card.Expires == Card::Stays || _now.Find(card.On)->Owner != side) continue;
        const bool isThisTurn = card.Expires == 0;
        const bool countsAtEnd = _rules.Cards.Of(card).IsHarmful && card.Number != unbalanced;
        // The count drops only in the call that is meant for the card, as the comparison comes
        // first. A harmless card with 2 turns goes to 1 and leaves in the second harmless call for
        // its side. A card that starts at 0 leaves in the next harmful call.
        if (isThisTurn ? harmful : countsAtEnd == harmful && --card.Expires == 0) over.push_back(card.ID);
        ShowTurns(card);
    }
    for (const int card : over) Leave(card);
    if (harmful) return;

    // Zones and darkness belong to no side's cards, so they are checked once, in the harmless
    // call.
    _now.Ground.LiftOver(_now.Turn);
    if (_now.SightUntil >= 0 && _now.SightUntil <= _now.Turn) _now.Sight = 0;
}

void Battle::StandOnZones(Side side, Witness& witness) {
    // Units and zones are noted first, because Hurt can let a unit fall and so change the list of
    // units. A unit on two zones is noted twice and feels both.
    std::vector<std::pair<int, Zone>> standing;
    for (const Unit& unit : _now.Units)
        if (unit.Stands() && unit.Owner == side)
            for (const auto& [name, zone] : _now.Ground.Zones())
                if (LiesUnder(zone, unit)) standing.emplace_back(unit.ID, zone);
    for (const auto& [unit, zone] : standing) {
        // Goes through Hurt as fire, so the unit's elements count but its armor does not: 3
        // becomes 5 with outcome 'w' and 2 with 'p'.
        if (zone.Burns()) Hurt(unit, BurnsOfZone, {.Kind = Element::Fire}, witness);
        if (zone.Colour == 'g') Heal(unit, HealsOfZone);
    }
}

// Keeps the mark on the cards up to date after units have moved or fallen. Cards without a
// condition are marked as active.
void Battle::CheckConditions() {
    for (Card& card : _now.InPlay) card.IsInactive = !Holds(_rules.Cards.Of(card), *_now.Find(card.On), _now);
}

#include "battle/opponent/Help.h"

#include "battle/opponent/Discards.h"
#include "battle/rules/Aim.h"
#include "battle/rules/Battle.h"
#include "battle/rules/Rulebook.h"

#include <algorithm>

namespace {

constexpr int Hurt = 6;  // life that a unit lacks before it is healed

int Lacks(const Battle& battle, const Unit& unit) { return battle.StatsOf(unit).Life - unit.Life; }

bool IsBeset(const Battle& battle, const Unit& unit) {
    return std::ranges::any_of(battle.Now().Units, [&](const Unit& other) {
        return other.Stands() && other.Owner == Other(unit.Owner) && unit.IsNear(other, 1);
    });
}

// Whether a step that draws cards or gives power has a use: a full hand needs no cards, and a unit with full
// power no more power. Without this check the opponent would draw and discard for ever. False for all other
// steps.
bool HasUse(const Battle& battle, const Unit& unit, const Step& step) {
    const Piles& piles = battle.Now().PilesOf(unit.Owner);
    if (step.Does == Step::Verb::Draw) return !piles.Deck.empty() && piles.Hand.size() <= Battle::CardsKept;
    return step.Does == Step::Verb::Power && unit.Power < Battle::MostPower;
}

// The target that needs the card most: the one that lacks most life. Null if it would help none.
const Unit* WhoNeeds(const Battle& battle, const CardRule& card, const std::vector<int>& targets, int least) {
    const Unit* needs = nullptr;
    for (const int target : targets) {
        const Unit& unit = *battle.Now().Find(target);
        const bool isWorthIt = std::ranges::any_of(card.Does, [&](const Step& step) {
            return step.Does == Step::Verb::Heal ? Lacks(battle, unit) >= std::max(least, Hurt)
                                                 : HasUse(battle, unit, step);
        });
        const bool isArmor = card.While.ArmorMelee > 0 && IsBeset(battle, unit);
        if ((isWorthIt || isArmor) && (!needs || Lacks(battle, unit) > Lacks(battle, *needs))) needs = &unit;
    }
    return needs;
}

std::optional<Order> Use(const Battle& battle, const Unit& by, int card, const CardRule& rule, int least) {
    if (rule.Attack != CardRule::Attacks::No || rule.Target == CardRule::Aims::Tile ||
        rule.Target == CardRule::Aims::Enemy || battle.WhyNotPlay(by, card))
        return {};
    const Unit* target = WhoNeeds(battle, rule, Aim(battle, by, false, &rule).Targets(by.At, by.At), least);
    if (!target) return {};
    Order order{.Does = Order::Kind::Card, .Unit = by.ID, .Card = card, .At = target->At};
    order.Target = rule.Target == CardRule::Aims::Self ? -1 : target->ID;
    order.Discards = Discards(battle, rule, card);
    if (battle.WhyNot(order)) return {};
    return order;
}

}  // namespace

std::optional<Order> Help(const Battle& battle, const Unit& by) {
    const Piles& piles = battle.Now().PilesOf(by.Owner);
    for (const Card& card : piles.Hand)
        if (auto order = Use(battle, by, card.ID, battle.Rules().Cards.Of(card), 0)) return order;
    for (const auto& [potion, left] : piles.Potions) {
        const CardRule& rule = battle.Rules().Cards.Of(potion);
        const int heals = rule.Does.empty() ? 0 : rule.Does.front().Amount;
        if (auto order = Use(battle, by, potion, rule, heals)) return order;
    }
    return {};
}

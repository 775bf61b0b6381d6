/*
 * Finds out whether a card would change something by looking up its special words in the table
 * Uses. Each word has a check that returns a reason against the card, or an empty text if it would
 * have an effect. WhyNone runs the checks for the hero, and for his allies if the card says so,
 * and one empty answer is enough to allow the card.
 */
#include "battle/scene/tiles/CardUse.h"

#include "battle/board/BattleBoard.h"
#include "battle/figures/units/GameHero.h"
#include "battle/scene/level/GameObstacle.h"
#include "state/battles/ServerGame.h"
#include "state/battles/ServerGameUser.h"
#include "state/cards/ServerCard.h"
#include "state/hub/GameManager.h"
#include "state/rules/ServerRules.h"

#include <algorithm>

namespace {

constexpr std::string_view ForAllAllies = "all";  // the card can be played if one ally has a use for it

std::string WhyNotHealed(const GameHero& hero, const UnitMap&, const ObstacleMap&) {
    if (hero.Life() >= hero.LifeMax()) return "Hero is not hurt";
    return hero.HasEffect(HeroEffect::CannotBeHealed) ? "Poisoned: cannot be healed" : "";
}

// Without rules the limit is unknown, so no reason is given and the card is not held back.
std::string WhyNoMana(const GameHero& hero, const UnitMap&, const ObstacleMap&) {
    const ServerRules* rules = Quillvane::GameManager::Rules();
    return rules && hero.Power() >= rules->ManaMax ? "Mana is full" : "";
}

// Looks at the discard pile of the current user, not at the hero. If the game or user is unknown,
// there is no reason.
std::string WhyNothingBack(const GameHero&, const UnitMap&, const ObstacleMap&) {
    const auto game = BattleBoard::Instance().Game();
    const auto user = game ? game->CurrentUser() : nullptr;
    return user && user->DiscardSize < 1 ? "Discard pile is empty" : "";
}

// Scope selects which cards count: ScopeNeg for "harm", ScopePos for "help". A card counts if it
// lies on this hero and its ExpireCount is above 0. PreventRemoveCard gives the same answer as
// having no such card.
template <bool ServerCard::*Scope>
std::string WhyNothingRemoved(const GameHero& hero, const UnitMap&, const ObstacleMap&) {
    const bool bearsOne = std::ranges::any_of(BattleBoard::Instance().CardsInPlay(), [&](const auto& card) {
        return card->InPlayTargetID == hero.HeroID && (*card).*Scope && card->ExpireCount > 0;
    });
    return bearsOne && !hero.HasEffect(HeroEffect::PreventRemoveCard) ? "" : "Nothing to remove";
}

// Either an obstacle or a living enemy chest beside the hero will do. Each covered tile is tested
// as a box of 1 by 1, so one tile of a large obstacle is enough.
std::string WhyNothingBroken(const GameHero& hero, const UnitMap& units, const ObstacleMap& obstacles) {
    const bool isThere = std::ranges::any_of(obstacles, [&](const auto& covered) {
        return covered.second && hero.BoundBox().Adjacent({covered.first, {1, 1}});
    });
    const bool hasChest = std::ranges::any_of(units, [&](const auto& stands) {
        const auto* chest = dynamic_cast<const GameHero*>(stands.second.Get());
        return chest && chest->Types.contains("chest") && chest->IsEnemy() && chest->Life() > 0 &&
               chest->IsAdjacent(hero);
    });
    return isThere || hasChest ? "" : "Nothing next to the hero to break";
}

// A card with several of these words can be played if one of them would change something.
constexpr struct {
    std::string_view Word;
    std::string (*WhyNot)(const GameHero&, const UnitMap&, const ObstacleMap&);
} Uses[]{{"hurt", WhyNotHealed},        {"mana", WhyNoMana},
         {"discarded", WhyNothingBack}, {"harm", WhyNothingRemoved<&ServerCard::ScopeNeg>},
         {"things", WhyNothingBroken},  {"help", WhyNothingRemoved<&ServerCard::ScopePos>}};

}  // namespace

bool CardUse::IsNeeded(const ServerCard& card) {
    return std::ranges::any_of(Uses,
                               [&](const auto& use) { return card.PlaySpecialRules.contains(use.Word); });
}

std::string CardUse::WhyNone(const GameHero& hero, const ServerCard& card, const UnitMap& units,
                             const ObstacleMap& obstacles) {
    // The hero comes first, so his reason is preferred to those of his allies.
    std::vector<const GameHero*> meant{&hero};
    if (card.PlaySpecialRules.contains(ForAllAllies))
        for (const auto& [tile, unit] : units)
            if (const auto* other = dynamic_cast<const GameHero*>(unit.Get());
                other && other->Life() > 0 && other->UserID == hero.UserID)
                meant.push_back(other);
    std::string first;
    for (const GameHero* one : meant)
        for (const auto& use : Uses) {
            if (!card.PlaySpecialRules.contains(use.Word)) continue;
            const std::string reason = use.WhyNot(*one, units, obstacles);
            // One use is enough: for a card with "hurt" and "mana", a hero with full life but
            // missing mana gives an empty result. A card with none of the words also ends empty.
            if (reason.empty()) return {};
            if (first.empty()) first = reason;
        }
    return first;
}

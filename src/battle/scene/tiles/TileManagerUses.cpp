/*
 * Works out whether a card would change anything; an empty string means yes, and any other text is
 * the reason to show the player. The words in the card's PlaySpecialRules pick checks from the
 * table Uses. WhyNoUse runs these for one hero, or also for his allies, and WhyNobodyHasUse
 * applies it to the heroes the card is meant for. The checks only read the board and the game.
 */
#include "battle/board/BattleBoard.h"
#include "battle/figures/units/GameHero.h"
#include "battle/scene/level/GameObstacle.h"
#include "battle/scene/tiles/TileManager.h"
#include "state/battles/ServerGame.h"
#include "state/battles/ServerGameUser.h"
#include "state/cards/ServerCard.h"
#include "state/hub/GameManager.h"
#include "state/rules/ServerRules.h"

#include <algorithm>

// Whether a card would change anything. The server checks the same when the card is played.

namespace {

constexpr std::string_view ForAllAllies = "all";  // the card can be played if one ally has a use for it

std::string WhyNotHealed(const GameHero& hero, const TileManager&) {
    // Tested first, so an unhurt hero who is also poisoned is reported as not hurt.
    if (hero.Life() >= hero.LifeMax()) return "Hero is not hurt";
    return hero.HasEffect(HeroEffect::CannotBeHealed) ? "Poisoned: cannot be healed" : "";
}

std::string WhyNoMana(const GameHero& hero, const TileManager&) {
    // Without rules the card counts as useful; WhyNothingBack does the same without a game or
    // user.
    const ServerRules* rules = Quillvane::GameManager::Rules();
    return rules && hero.Power() >= rules->ManaMax ? "Mana is full" : "";
}

std::string WhyNothingBack(const GameHero&, const TileManager&) {
    const auto game = BattleBoard::Instance().Game();
    const auto user = game ? game->CurrentUser() : nullptr;
    return user && user->DiscardSize < 1 ? "Discard pile is empty" : "";
}

// The member pointer chooses which scope flag is read, so one function serves both "harm" and
// "help".
template <bool ServerCard::*Scope>
std::string WhyNothingRemoved(const GameHero& hero, const TileManager&) {
    const bool bearsOne = std::ranges::any_of(BattleBoard::Instance().CardsInPlay(), [&](const auto& card) {
        return card->InPlayTargetID == hero.HeroID && (*card).*Scope && card->ExpireCount > 0;
    });
    return bearsOne && !hero.HasEffect(HeroEffect::PreventRemoveCard) ? "" : "Nothing to remove";
}

std::string WhyNothingBroken(const GameHero& hero, const TileManager& tiles) {
    // Map entries without an obstacle are skipped; the others are tested as boxes of one tile.
    const bool isThere = std::ranges::any_of(tiles.Obstacles(), [&](const auto& covered) {
        return covered.second && hero.BoundBox().Adjacent({covered.first, {1, 1}});
    });
    const bool hasChest = std::ranges::any_of(tiles.GameUnits(), [&](const auto& stands) {
        const auto* chest = dynamic_cast<const GameHero*>(stands.second.Get());
        return chest && chest->Types.contains("chest") && chest->IsEnemy() && chest->Life() > 0 &&
               chest->IsAdjacent(hero);
    });
    return isThere || hasChest ? "" : "Nothing next to the hero to break";
}

// A card with several of these words can be played if one of them would change something.
constexpr struct {
    // The order of the rows matters: if nothing helps, the reason of the first matching row is
    // shown.
    std::string_view Word;
    std::string (*WhyNot)(const GameHero&, const TileManager&);
} Uses[]{{"hurt", WhyNotHealed},        {"mana", WhyNoMana},
         {"discarded", WhyNothingBack}, {"harm", WhyNothingRemoved<&ServerCard::ScopeNeg>},
         {"things", WhyNothingBroken},  {"help", WhyNothingRemoved<&ServerCard::ScopePos>}};

}  // namespace

std::string TileManager::WhyNoUse(const GameHero& hero, const ServerCard& card) const {
    // The hero comes first, so his reason wins over those of his allies. Meeting him again in the
    // loop does not change the result.
    std::vector<const GameHero*> meant{&hero};
    if (card.PlaySpecialRules.contains(ForAllAllies))
        for (const auto& [tile, unit] : *_gameUnits)
            if (const auto* other = dynamic_cast<const GameHero*>(unit.Get());
                other && other->Life() > 0 && other->UserID == hero.UserID)
                meant.push_back(other);
    std::string first;
    for (const GameHero* one : meant)
        for (const auto& use : Uses) {
            if (!card.PlaySpecialRules.contains(use.Word)) continue;
            const std::string reason = use.WhyNot(*one, *this);
            // One use is enough, for any hero and any word. A card with none of the words also
            // ends with an empty string.
            if (reason.empty()) return {};
            if (first.empty()) first = reason;
        }
    return first;
}

std::string TileManager::WhyNobodyHasUse(const GameHero& hero, const ServerCard& card) const {
    if (!card.CanBeShot(hero.Range())) return "Hero has no ranged attack";
    if (card.Target == ServerCard::TargetType::Self) return WhyNoUse(hero, card);
    const bool isForEnemies = card.Target == ServerCard::TargetType::Enemy;
    const bool asks =
        std::ranges::any_of(Uses, [&](const auto& use) { return card.PlaySpecialRules.contains(use.Word); });
    // From here on the card has a word to check and no target, so the loop only looks for the best
    // explanation.
    if (!asks || !GetTargetsOf(hero, card).empty()) return {};
    std::string first;
    for (const auto& [tile, unit] : *_gameUnits) {
        const auto* other = dynamic_cast<const GameHero*>(unit.Get());
        const bool isMeant = other && other->CanBeTarget() && (other->UserID != hero.UserID) == isForEnemies;
        if (!isMeant) continue;
        const std::string reason = WhyNoUse(*other, card);
        // This hero would benefit but is not among the targets, so sight is given as the obstacle.
        if (reason.empty()) return isForEnemies ? "Nothing to remove in sight" : "No ally in sight needs it";
        // An ally at 10 of 10 life gives no reason, but a poisoned one at 6 of 10 gives "Poisoned:
        // cannot be healed".
        if (first.empty() && (isForEnemies || other->Life() < other->LifeMax())) first = reason;
    }
    return !first.empty() ? first : isForEnemies ? "No targets in range" : "No ally is hurt";
}

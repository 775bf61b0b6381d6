#include "play/Experience.h"

#include "battle/cards/CardList.h"
#include "play/Areas.h"
#include "play/HeroList.h"
#include "play/Packs.h"
#include "play/Request.h"
#include "play/World.h"

#include <algorithm>
#include <vector>

namespace {

// The experience for a victory, in percent of what a hero needs to rise from the area's level to the next
// one. Heroes above the area's level get the first share, all others the second. Raids always give the first.
constexpr int ShareOfLevel = 35, ShareOfLater = 60;

constexpr int LevelsOfRarity = 4;  // levels after which cards of the next rarity can come

std::int64_t Rise(std::int64_t level, std::int64_t most, std::int64_t points, const Json& tiers) {
    while (level < most && points >= tiers.At(std::size_t(level)).Int()) ++level;
    return level;
}

int NeededAt(const Json& tiers, int level) {
    const auto next = std::size_t(std::clamp(level, 1, Experience::MostLevels - 1));
    return int(tiers.At(next).Int() - tiers.At(next - 1).Int());
}

// A card of the hero's class, one that the player does not own if possible.
int CardOf(Request& request, int hero, std::int64_t level) {
    const std::string heroClass = request.Game.Heroes->ClassOf(hero);
    std::vector<int> cards, unknown;
    for (const auto& [id, card] : request.Game.Cards->All())
        if (card.Type == CardType::Ability && card.Class == heroClass &&
            card.Rarity <= level / LevelsOfRarity)
            (request.Player.CountOf(id) == 0 ? unknown : cards).push_back(id);
    return Packs::Choose(request, unknown.empty() ? cards : unknown);
}

}  // namespace

int Experience::OfVictory(const Json& tiers, int level, int area) {
    return NeededAt(tiers, area) * (level > area ? ShareOfLevel : ShareOfLater) / 100;
}

int Experience::OfRaid(const Json& tiers, int strength) {
    return NeededAt(tiers, strength) * ShareOfLevel / 100;
}

int Experience::OfFirstVictory(const Json& tiers) { return NeededAt(tiers, 1); }

bool Experience::CanLearn(const HeroProgress& hero) { return hero.Level < MostLevels || CanGainRenown(hero); }

bool Experience::CanGainRenown(const HeroProgress& hero) { return hero.Renown < MostRenown; }

Experience Experience::Add(Request& request, int id, std::int64_t gained) {
    HeroProgress& hero = request.Player.Hero(id);
    Experience learned{hero.Experience, hero.Level};
    const std::int64_t now = learned.Before + gained;
    learned.Level = Rise(learned.LevelBefore, MostLevels, now, request.Game.Rules["lvl_tiers"]);
    hero.Level = int(learned.Level);
    hero.Experience = now;
    // The records of areas say whether the player's heroes have the level for them.
    if (learned.Level > learned.LevelBefore)
        request.Player.ChangedAreas.merge(request.Game.Areas->OpenTo(request.Player));
    for (std::int64_t level = learned.LevelBefore + 1; level <= learned.Level; ++level)
        if (const int card = CardOf(request, id, level); card != 0) {
            request.Player.AddCards(card, 1);
            learned.Cards.Add(request.Game.Cards->Record(card, {1}));
        }
    return learned;
}

std::int64_t Experience::AddRenown(Profile& player, const World& world, int id, std::int64_t gained) {
    HeroProgress& hero = player.Hero(id);
    const std::int64_t before = hero.RenownExperience;
    // The first of these tiers is 0, so renown 0 is level 1 for Rise.
    const std::int64_t reached =
        Rise(hero.Renown + 1, MostRenown + 1, before + gained, world.Rules["rnw_tiers"]);
    hero.Renown = int(reached) - 1;
    hero.RenownExperience = before + gained;
    return before;
}

#include "play/Parties.h"

#include "base/Call.h"
#include "base/authored/Authored.h"
#include "battle/cards/CardList.h"
#include "battle/rules/Rulebook.h"
#include "play/Gifts.h"
#include "play/HeroList.h"
#include "play/Potions.h"
#include "play/World.h"
#include "state/Profile.h"

#include <algorithm>

namespace {

Unit MakeHero(const std::pair<const int, HeroProgress>& hero, const World& world) {
    Unit unit = world.Rulebook->Muster.MakeHero(hero.first, hero.second.Level);
    unit.Renown = hero.second.Renown;
    return unit;
}

// The cards of the deck that its heroes can play; those won last come first.
std::vector<Party::Copy> CardsFor(const std::vector<Party::Member>& members, const Profile& profile,
                                  const CardCounts& deck, const CardList& cards) {
    std::vector<Party::Copy> copies;
    for (const auto& [card, number] : deck) {
        const CardList::Card* known = cards.Find(card);
        const auto plays = [&](const Party::Member& member) {
            return known && (known->Class == "x" || known->Class == member.Hero.Class);
        };
        if (std::ranges::none_of(members, plays)) continue;
        const auto owned = profile.Cards.find(card);
        const int upgraded = owned == profile.Cards.end() ? 0 : owned->second.Upgraded;
        for (int copy = 0; copy < number; ++copy) copies.push_back({card, copy < upgraded});
    }
    std::ranges::stable_sort(
        copies, {}, [&](const Party::Copy& copy) { return std::ranges::find(profile.Won, copy.Number); });
    return copies;
}

std::vector<int> HeroesOf(const Profile& profile, int deck) {
    std::vector<int> heroes;
    if (const auto own = profile.Decks.find(deck); own != profile.Decks.end())
        for (const int hero : own->second.Heroes)
            if (profile.Heroes.contains(hero)) heroes.push_back(hero);
    return heroes;
}

std::int64_t RestOf(const Profile& profile, int hero, std::int64_t now) {
    return std::max<std::int64_t>(profile.Heroes.at(hero).RestedAt - now, 0);
}

std::string Duration(std::int64_t seconds) {
    constexpr std::int64_t Minute = 60, Hour = 60;  // seconds of a minute, minutes of an hour
    const std::int64_t minutes = (seconds + Minute - 1) / Minute;
    const std::string rest = std::to_string(minutes % Hour) + " min";
    return minutes < Hour ? rest : std::to_string(minutes / Hour) + " h " + rest;
}

bool IsWell(const Profile& profile, int deck, std::int64_t now) {
    const std::vector<int> heroes = HeroesOf(profile, deck);
    return !heroes.empty() &&
           std::ranges::all_of(heroes, [&](int hero) { return RestOf(profile, hero, now) == 0; });
}

// Tells how long the hero has to rest, and what helps: another party, or a potion that the player has or can
// claim.
std::string TellRest(const Profile& profile, int hero, const World& world, std::int64_t now) {
    std::string text = MakeHero(*profile.Heroes.find(hero), world).Name +
                       " has three wounds and must rest for " + Duration(RestOf(profile, hero, now)) +
                       ". Choose another hero";
    const auto other = std::ranges::find_if(
        profile.Decks, [&](const auto& deck) { return IsWell(profile, deck.first, now); });
    if (other != profile.Decks.end()) text += ", or your party \"" + other->second.Name + "\"";
    text += ".";
    const int broth = Potions::ForInjuries(world);
    const char* place = profile.CountOf(broth) > 0    ? "inventory"
                        : Gifts::Hold(profile, broth) ? "rewards"
                                                      : nullptr;
    if (place)
        text += " " + world.Cards->Find(broth)->Values["name"].Text() + " in your " + place +
                " heals him at once.";
    return text;
}

}  // namespace

namespace Parties {

Rulebook ReadRules(const std::filesystem::path& world, const CardList& cards) {
    Json list = Json::List();
    for (const auto& [id, card] : cards.All()) list.Add(card.Values);
    const auto read = [&](const char* name) { return ReadAuthored(world / name); };
    return {CardRules(list), Muster(read("creatures.json"), read("heroes.json"))};
}

Party OfDeck(const Profile& profile, const PlayerDeck& deck, const World& world) {
    Party party;
    for (std::size_t place = 0; place < deck.Heroes.size(); ++place) {
        const auto hero = profile.Heroes.find(deck.Heroes[place]);
        if (hero == profile.Heroes.end()) continue;
        Party::Member member{MakeHero(*hero, world)};
        for (const int piece : deck.WornAt(place))
            if (piece != 0) member.Worn.push_back(piece);
        int stars = member.Hero.Renown;  // each star upgrades one of his skills, beginning with the first
        for (const int skill : world.Heroes->SkillsOf(hero->first, member.Hero.Level))
            party.Skills.push_back({skill, stars-- > 0});
        party.Members.push_back(std::move(member));
    }
    for (const auto& hero : profile.Heroes)
        if (std::ranges::find(deck.Heroes, hero.first) == deck.Heroes.end())
            party.AtHome.push_back(MakeHero(hero, world));
    party.Deck = CardsFor(party.Members, profile, deck.Cards, *world.Cards);
    party.LeastCards = int(world.Rules["decksize_min"].Int());
    party.LeastOfClass = int(world.Rules["deck_min_cards_per_hero"].Int());
    for (const auto& [number, copies] : profile.Cards)
        if (world.Rulebook->Cards.Of(number).IsDrunkInBattles && copies.Number > 0)
            party.Potions[number] = copies.Number;
    return party;
}

void CheckDeck(const Profile& profile, int deck, const World& world, std::int64_t now) {
    const std::vector<int> heroes = HeroesOf(profile, deck);
    if (heroes.empty()) throw Refusal("Party empty", "Add a hero to this party first.");
    for (const int hero : heroes)
        if (RestOf(profile, hero, now) > 0)
            throw Refusal("A hero must rest", TellRest(profile, hero, world, now));
}

}  // namespace Parties

/*
 * Turns user ids into the persons that rankings, profiles and clan lists show. A lookup first asks
 * whether the id is a villager's, whose data is computed; a player's name comes from his account,
 * and his level, hero and score from his stored profile. Nothing is cached between calls.
 */
#include "people/People.h"

#include "accounts/Accounts.h"
#include "base/Call.h"
#include "battle/cards/CardList.h"
#include "people/Ranking.h"
#include "people/VillagerProfile.h"
#include "play/World.h"
#include "state/Clans.h"
#include "state/Profile.h"
#include "state/Villagers.h"

#include <algorithm>
#include <set>
#include <utility>

namespace {

Person Villager(const World& world, int userID) {
    const Clan* clan = world.Clans->OfMember(userID);
    return {userID,
            world.Villagers->NameOf(userID),
            clan ? clan->ID : 0,
            Villagers::LevelOf(userID),
            Villagers::HeroOf(userID),
            Villagers::ScoreOf(userID)};
}

Person Player(const World& world, const Account& account) {
    const Clan* clan = world.Clans->OfMember(account.UserID);
    Person person{account.UserID, account.Name, clan ? clan->ID : 0};
    // An account can exist without a profile. Such a player keeps the defaults: level 1, no hero,
    // score 0.
    const auto known = world.Profiles->All().find(account.UserID);
    if (known == world.Profiles->All().end()) return person;
    const Profile& profile = known->second;
    for (const auto& [id, hero] : profile.Heroes) person.Level = std::max(person.Level, hero.Level);
    // The portrait is the first hero of the first deck that is not 0: a deck of 0, 4, 9 gives 4.
    if (!profile.Decks.empty())
        for (const int hero : profile.Decks.begin()->second.Heroes)
            if (person.Hero == 0) person.Hero = hero;
    person.Score = profile.Notes.War.Score.value_or(0);
    return person;
}

}  // namespace

namespace People {

std::optional<Person> Find(const World& world, int userID) {
    if (Villagers::IsOne(userID)) return Villager(world, userID);
    const Account* account = world.Accounts->Find(userID);
    return account && !account->Name.empty() ? std::optional(Player(world, *account)) : std::nullopt;
}

std::vector<Person> All(const World& world, int player) {
    std::vector<Person> all;
    // A set, so that a player who already competes is not listed twice. Find then drops whoever
    // has no name.
    std::set<int> players = world.Profiles->Competitors();
    players.insert(player);
    for (const int userID : players)
        if (auto person = Find(world, userID)) all.push_back(std::move(*person));
    for (int number = 0; number < Villagers::Number; ++number)
        all.push_back(Villager(world, Villagers::FirstID + number));
    return all;
}

// Builds the whole ranking to read one place; for several places, keep one Ranking and ask that.
int PlaceOf(const World& world, int userID) { return Ranking::OfWar(world).PlaceOf(userID); }

// The caller gets a profile of his own; changing it does not change the stored one.
std::optional<Profile> ProfileOf(const World& world, int userID) {
    return Villagers::IsOne(userID) ? ProfileOfVillager(userID, world) : world.Profiles->Find(userID);
}

std::string NameOf(const World& world, int userID) {
    if (Villagers::IsOne(userID)) return world.Villagers->NameOf(userID);
    const Account* account = world.Accounts->Find(userID);
    return account ? account->Name : "";
}

void CheckName(const World& world, int userID) {
    if (NameOf(world, userID).empty()) throw Refusal("NAME", "Choose a name first, so that others know you.");
}

}  // namespace People

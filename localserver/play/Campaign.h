#pragma once
#include "battle/cards/CardList.h"
#include "play/Areas.h"
#include "state/Profile.h"

#include <cstdint>
#include <filesystem>

class HeroList;
class Keeps;

// The section "campaign" of replies: what a player owns, and how far he has come. Also has the world's gifts
// and tips, and what a new player owns.
class Campaign {
  public:
    static constexpr int MostDecks = 45;

    Campaign(const std::filesystem::path& world, const CardList& cards, const HeroList& heroes,
             const Areas& areas, const Keeps& keeps);

    Profile NewPlayer(int userID) const;
    // The whole section "campaign".
    Json Full(const Profile& profile, std::int64_t now) const;
    // The parts that can change without an order of the player: all except cards, decks and gifts.
    Json Around(const Profile& profile, std::int64_t now) const;
    // All amounts, and the cards, heroes, decks, areas and gifts that are marked as changed in the profile.
    Json Changes(const Profile& profile, std::int64_t now) const;
    Json Deck(const Profile& profile, int id) const;
    Json Gift(const Profile& profile, int id, std::int64_t now) const;
    // The gift with this number, from 1 on, as in gifts.json: each battle brings the next one. Null after the
    // last.
    Json GiftOfBattle(int number) const;
    Json GiftOfLogin() const { return _gifts["login"]; }
    // Tips that are shown after defeats, in their order.
    const Json& Tips() const { return _tips; }
    // How many decks the player may have: 6, or with the premium account 9 for each page.
    static int DecksOf(const Profile& profile);
    // If the player has only one party, the level of its best hero; else 0. Clients don't ask a player with
    // only one party to choose it for areas up to this level and for completed areas, unless the area has
    // conditions.
    static int LevelOfOnlyParty(const Profile& profile);
    static int GemsOfNewName(const Profile& profile);
    // Turns rewards of the world's files into the form that clients read.
    Json Rewards(const Json& authored, bool areTaken = false) const;
    // The area in the form that clients read.
    Json Area(const Profile& profile, const ::Area& area, std::int64_t now) const;

  private:
    Json Scalars(const Profile& profile, std::int64_t now) const;
    Json Terms(const Profile& profile, const ::Area& area, std::int64_t now) const;

    const CardList& _cards;
    const HeroList& _heroes;
    const Areas& _areas;
    const Keeps& _keeps;
    Json _start{}, _gifts{}, _tips{};
};

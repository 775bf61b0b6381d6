#pragma once
#include "battle/cards/CardList.h"
#include "state/Profile.h"

#include <cstdint>
#include <filesystem>
#include <set>

class HeroList;
class Keeps;

// The world from its files, and the sections of replies that show a player's progress in it.
class Campaign {
  public:
    static constexpr int MostDecks = 45;

    Campaign(const std::filesystem::path& world, const CardList& cards, const HeroList& heroes,
             const Keeps& keeps);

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
    int Explored(const Profile& profile) const;  // how many of the areas he has completed, in percent
    // Turns rewards of the world's files into the form that clients read.
    Json Rewards(const Json& authored, bool areTaken = false) const;
    // The rewards for first completing the area in this playthrough of the story: without those that an
    // earlier playthrough has given, except for cards that the story needs.
    Json RewardsLeftIn(const Profile& profile, const Json& authored) const;
    // The area if it is open to the player; null otherwise.
    const Json* FindArea(const Profile& profile, int id) const;
    std::set<int> OpenAreas(const Profile& profile) const;
    // The area in the form that clients read.
    Json Area(const Profile& profile, int id, std::int64_t now) const;
    // The challenges of an area: three in each main area, none in others.
    static Json ChallengesOf(const Json& authored);
    const Json* Find(int area) const;  // the area as in areas.json; null if there is none
    int Gauntlet() const;              // the area with endless waves; 0 without one
    int ClanArea() const;              // the area of clan quests; 0 without one
    int LifeOf(int area) const;        // the sum of life that a clan's victories there have to add
    int ClanCostOf(int area) const;    // attacks that each victory there costs
    bool IsFirst(int area) const { return OrderOf(area) == 1; }
    int LevelsOf(int area) const;  // the number of its levels
    int LevelOf(int area) const;   // the level of its creatures
    // The level that the player enters next, from 1 on. After the last one the area begins anew.
    int NextLevel(const Profile& profile, int area) const;
    // The next level after `level` that the player does not skip. Higher than the area's last level if none
    // is left.
    static int LevelAfter(const Profile& profile, int area, int level);
    // Whether the player will still come to this level ("10.3": the third level of area 10), now or when he
    // plays the completed area again.
    bool LiesAhead(const Profile& profile, const std::string& level) const;

    // Why the area is closed to the player now, and for how long; empty if he can enter.
    std::string WhyClosed(const Profile& profile, const Json& authored, std::int64_t now) const;
    // Tells a player whose heroes have too low a level for the area how to raise it; empty if they have it.
    static std::string WhatHeLacks(const Profile& profile, const Json& authored);
    // Called when the player begins the area: refuses him if it is closed, or if he has no tries left for
    // today or too few gems for the toll.
    void AskToll(Profile& profile, int area, std::int64_t now) const;
    // Counts the try and takes the toll if AskToll was called before: once for all levels of the area.
    void TakeToll(Profile& profile, int area, std::int64_t now) const;
    // Refuses a party that the area or the challenge does not allow.
    void CheckTerms(const Profile& profile, int area, int deck, const std::string& challenge) const;

  private:
    Json Scalars(const Profile& profile, std::int64_t now) const;
    Json Terms(const Profile& profile, const Json& authored, std::int64_t now) const;
    static bool OffersParties(const Profile& profile, const Json& authored);
    // All but the clans' area and those that can't be played yet.
    std::vector<int> AreasToExplore() const;
    std::int64_t CompletedAreas(const Profile& profile) const;
    // The area that the player plays next: the one that he entered last, if it is not the clan's and he has
    // not won all its levels; else the first main area that is not completed; 0 without one.
    int CurrentArea(const Profile& profile) const;
    int OrderOf(int area) const;  // the area's place in the campaign, from 1 on
    // The area that leads to this one: its authored parent, or else the last main area before it.
    int ParentOf(int area) const;

    const CardList& _cards;
    const HeroList& _heroes;
    const Keeps& _keeps;
    Json _start{}, _areas{}, _gifts{}, _tips{};
};

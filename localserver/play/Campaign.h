#pragma once
#include "battle/cards/CardList.h"
#include "battle/rules/Muster.h"
#include "state/Profile.h"

#include <cstdint>
#include <filesystem>
#include <set>

class Keeps;

// The authored world, and how a player's profile looks in it to his client.
class Campaign {
  public:
    static constexpr int MostDecks = 45;

    Campaign(const std::filesystem::path& world, const CardList& cards, const Keeps& keeps);

    Profile NewPlayer(int userID) const;
    // All of "campaign".
    Json Full(const Profile& profile, std::int64_t now) const;
    // What can change without the player: all but cards, decks and gifts.
    Json Around(const Profile& profile, std::int64_t now) const;
    // The amounts, which always travel together, and what has changed.
    Json Changes(const Profile& profile, std::int64_t now) const;
    Json Deck(const Profile& profile, int id) const;
    Json Gift(const Profile& profile, int id, std::int64_t now) const;
    // As they are authored; null for a battle that brings nothing more.
    Json GiftOfBattle(int number) const;
    Json GiftOfLogin() const { return _gifts["login"]; }
    // What the player can learn from his defeats, the first of them first.
    const Json& Tips() const { return _tips; }
    // How many decks the player may have: with the premium account whole pages.
    static int DecksOf(const Profile& profile);
    // The level of the player's best hero when he has a single party, which then goes without a question;
    // else 0.
    static int LevelOfOnlyParty(const Profile& profile);
    static int GemsOfNewName(const Profile& profile);
    int Explored(const Profile& profile) const;  // per cent of the areas
    // Rewards as they are authored, in the form that clients read.
    Json Rewards(const Json& authored, bool areTaken = false) const;
    // What an area brings a player who completes it for the first time in this telling of the story.
    Json RewardsLeftIn(const Profile& profile, const Json& authored) const;
    // An open area, or none.
    const Json* FindArea(const Profile& profile, int id) const;
    std::set<int> OpenAreas(const Profile& profile) const;
    // As clients read it.
    Json Area(const Profile& profile, int id, std::int64_t now) const;
    // Special ways to play an area.
    static Json ChallengesOf(const Json& authored);
    const Json* Find(int area) const;  // as it is authored
    int Gauntlet() const;              // where waves come without end; 0 without one
    int ClanArea() const;              // where clans fight together; 0 without one
    int LifeOf(int area) const;        // what all battles there must add up to
    int ClanCostOf(int area) const;    // attacks, for each battle
    // The hero who fights for the other members of his clan; 0 without heroes.
    static int LentHero(const Profile& profile);
    bool IsFirst(int area) const { return OrderOf(area) == 1; }
    int LevelsOf(int area) const;  // how many it has
    int LevelOf(int area) const;   // of its creatures
    // The level that the player enters next, counted from 1. Behind the last one the area begins anew.
    int NextLevel(const Profile& profile, int area) const;
    // The first one after it that he has no way past; above the last one when the area is completed.
    static int LevelAfter(const Profile& profile, int area, int level);
    // Whether the player has to fight there before the area is completed, or in his next walk through it:
    // "10.3".
    bool LiesAhead(const Profile& profile, const std::string& level) const;

    // Why nobody gets in just now, and until when; empty if he does.
    std::string WhyClosed(const Profile& profile, const Json& authored, std::int64_t now) const;
    // What brings the player to the level that clients ask for before they let him in; empty if he has it.
    static std::string WhatHeLacks(const Profile& profile, const Json& authored);
    // A player who begins an area anew may do so a few times a day only, and needs the toll in his purse.
    void AskToll(Profile& profile, int area, std::int64_t now) const;
    // Counts the try and takes the toll, once for the whole way. Called when the player has entered.
    void TakeToll(Profile& profile, int area, std::int64_t now) const;
    // Refuses a company that the area does not take, or the challenge.
    void CheckTerms(const Profile& profile, int area, int deck, const std::string& challenge) const;

    Json AllHeroes(std::int64_t now) const;  // as they begin
    // As cards name it.
    std::string ClassOf(int hero) const;
    std::string NameOf(int hero) const;
    static int InjuriesOf(const HeroProgress& hero, std::int64_t now);  // as players own them
    std::string FigureOf(int hero) const;
    int LentCard(int hero) const;  // that the player brings to battles of his clan
    // Cards that a hero of this level adds to his deck.
    std::vector<int> SkillsOf(int hero, int level) const;

    // Takes the reward into the profile. A hero joins at the level of the least experienced one.
    void Give(Profile& profile, const Json& authored) const;

  private:
    Json Scalars(const Profile& profile, std::int64_t now) const;
    Json Hero(int userID, int id, const HeroProgress& own, std::int64_t now) const;
    Json Terms(const Profile& profile, const Json& authored, std::int64_t now) const;
    static bool OffersParties(const Profile& profile, const Json& authored);
    std::int64_t CompletedAreas(const Profile& profile) const;
    int CurrentArea(const Profile& profile) const;  // where the player goes on; 0 when all is done
    int OrderOf(int area) const;                    // its place in the campaign, from 1 on
    int ParentOf(int area) const;                   // the stretch of the main road that leads there
    bool IsOpen(const Profile& profile, const Json& authored) const;

    const CardList& _cards;
    const Keeps& _keeps;
    Json _start{}, _heroes{}, _areas{}, _gifts{}, _tips{};
    Muster _muster{};
};

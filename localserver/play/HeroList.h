#pragma once
#include "battle/rules/Muster.h"

#include <cstdint>
#include <filesystem>
#include <string>
#include <vector>

class CardList;
struct HeroProgress;

// The playable heroes, from the world's file heroes.json.
class HeroList {
  public:
    HeroList(const std::filesystem::path& world, const CardList& cards);

    // The hero in the form that clients read. `userID`: the player who has him; 0 for none.
    Json Record(int userID, int hero, const HeroProgress& own, std::int64_t now) const;
    Json RecordAtBest(int hero) const;  // at his highest level, with all renown
    Json All(std::int64_t now) const;   // all heroes at level 1

    std::string ClassOf(int hero) const;  // the letter that cards of this class have
    std::string NameOf(int hero) const;
    std::string FigureOf(int hero) const;
    int LentCard(int hero) const;  // the card that the hero brings when he is lent
    // Cards that a hero of this level adds to his deck.
    std::vector<int> SkillsOf(int hero, int level) const;

  private:
    const Json& Find(int hero) const;  // null for an unknown hero

    const CardList& _cards;
    Json _authored;
    Muster _muster;
};

#pragma once
#include "base/Json.h"

#include <array>
#include <cstdint>
#include <map>
#include <string>

// Sixty simulated players, so that a single player has company. All that a villager has is computed from his
// number.
class Villagers {
  public:
    static constexpr int FirstID = 1'000'000, Number = 60;
    // The lowest level of their heroes. Players need three heroes of this level for the war.
    static constexpr int LeastLevel = 4;

    // `authored` is villagers.json: parts of their names, and their lines.
    explicit Villagers(Json authored) : _authored(std::move(authored)) {}

    static bool IsOne(int userID) { return userID >= FirstID && userID < FirstID + Number; }
    // From 0 to 59, different for each villager. Villagers whose user ids follow each other differ much in
    // strength. Villagers of neighbouring strength differ in keep, heroes, level and gold.
    static int StrengthOf(int userID);
    static int LevelOf(int userID);  // the level of the villager's heroes
    static std::array<int, 3> HeroesOf(int userID);
    // The hero whose portrait stands for the villager, and whom he lends to members of his clan.
    static int HeroOf(int userID) { return HeroesOf(userID).front(); }
    static std::int64_t ScoreOf(int userID);
    static int KeepOf(int userID);   // the card of the keep's battlefield
    static int StashOf(int userID);  // gold in the keep
    // The points that the villager gets in an event.
    static std::int64_t PointsOf(int userID, std::int64_t event);
    // The id of the villager's first clan; 0 for none.
    static int ClanOf(int userID);
    static int LastSeen(int userID, std::int64_t now);  // how many seconds ago he was last online

    std::string NameOf(int userID) const;
    void Rename(int userID, const std::string& name) { _names[userID] = name; }
    const Json& Lines() const { return _authored["lines"]; }
    const Json& Answers() const { return _authored["answers"]; }

    std::int64_t LastLine = 0;  // the time of their last line in the public chat
    std::int64_t LastLook = 0;  // the time at which they last answered applicants and promoted recruits

  private:
    Json _authored;
    std::map<int, std::string> _names{};  // names that a test has given
};

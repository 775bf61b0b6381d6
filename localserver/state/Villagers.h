#pragma once
#include "base/Json.h"

#include <array>
#include <cstdint>
#include <map>
#include <string>

// Sixty people who live on this server, so that nobody plays alone. All that one is and owns follows from the
// villager's number.
class Villagers {
  public:
    static constexpr int FirstID = 1'000'000, Number = 60;
    static constexpr int LeastLevel = 4;  // of heroes: the war takes nobody below

    // Authored are the names that they are made of, and what they say.
    explicit Villagers(Json authored) : _authored(std::move(authored)) {}

    static bool IsOne(int userID) { return userID >= FirstID && userID < FirstID + Number; }
    // From 0 to 59, each once: those who live side by side are not equally strong.
    static int StrengthOf(int userID);
    static int LevelOf(int userID);  // of the villager's heroes
    static std::array<int, 3> HeroesOf(int userID);
    static int HeroOf(int userID) { return HeroesOf(userID).front(); }  // the face of the villager
    static std::int64_t ScoreOf(int userID);
    static std::int64_t PointsOf(int userID, std::int64_t event);  // that the villager wins in an event
    // The clan that the villager has been in from the beginning, counted from 1; 0: none.
    static int ClanOf(int userID);
    static int LastSeen(int userID, std::int64_t now);  // seconds ago

    std::string NameOf(int userID) const;
    void Rename(int userID, const std::string& name) { _names[userID] = name; }
    const Json& Lines() const { return _authored["lines"]; }
    const Json& Answers() const { return _authored["answers"]; }

    std::int64_t LastLine = 0;  // when one of them last spoke unasked
    std::int64_t LastLook = 0;  // ... and when they last looked after all clans

  private:
    Json _authored;
    std::map<int, std::string> _names{};  // that a test has given
};

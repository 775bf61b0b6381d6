#pragma once
#include "base/Json.h"
#include "battle/rules/Battle.h"

#include <string>
#include <vector>

// One level of the campaign, or the keep of another player. A running battle keeps its own copy, so that it
// goes on as it began when the files of the world change.
class Level {
  public:
    Level() = default;
    // The file of a level. "level" of its creatures and "ownFirst" are the area's where the file has none.
    explicit Level(Json authored) : _authored(std::move(authored)) {}
    const Json& Authored() const { return _authored; }
    const Json& operator[](std::string_view key) const { return _authored[key]; }
    // At whose end it is won; 0 without one.
    int LastRound() const;
    // The same so many levels above, against elites with upgraded cards.
    Level Harder(int levels) const;
    Level ForVeterans() const;     // without the first hand that teaches a newcomer
    Level WithoutLessons() const;  // the player's client points at nothing

    // The battle before anybody acts: the board, the company on its places, and who waits for it.
    Battle Build(const Rulebook& rules, Party party, std::uint64_t seed) const;
    // One entry of "units", of a wave or of a scene. The level calls the unit by this name.
    void Put(const std::string& name, const Json& authored, Battle& battle) const;

    static bool HasLeader(const Json& wave);  // somebody with a name: it is announced as a boss's
    // "ally" is the player's side, "none" that of bystanders. All others are enemies.
    static Side ReadSide(const std::string& side);

  private:
    Unit Make(const Json& authored, const Battle& battle) const;
    void DealToElites(Battle& battle) const;

    Json _authored = Json::Object();
};

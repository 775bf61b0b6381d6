#pragma once
#include "base/Json.h"
#include "battle/rules/Battle.h"

#include <string>
#include <vector>

// One level of the campaign, or the keep of another player. A running battle has its own copy, so that
// changes of the world's files don't reach it.
class Level {
  public:
    Level() = default;
    // The content of a level's file. If it has no "level" or "ownFirst", the caller adds those of the area.
    explicit Level(Json authored) : _authored(std::move(authored)) {}
    const Json& Authored() const { return _authored; }
    const Json& operator[](std::string_view key) const { return _authored[key]; }
    // The player wins at the end of this round; 0 without a last round.
    int LastRound() const;
    // The same level with creatures `levels` higher, which are elites with upgraded cards.
    Level Harder(int levels) const;
    Level ForVeterans() const;     // without the fixed first cards, which are for new players
    Level WithoutLessons() const;  // without the client's tutorials

    // The battle before its first turn: the board, the player's heroes on their places, and the level's
    // units.
    Battle Build(const Rulebook& rules, Party party, std::uint64_t seed) const;
    // Adds a unit from an entry of "units", a wave or a scene. `name` is the unit's name in the level.
    void Put(const std::string& name, const Json& authored, Battle& battle) const;

    // Whether a unit of the wave has a name of its own: then clients announce the wave as a boss's.
    static bool HasLeader(const Json& wave);
    // "ally" is the player's side, "none" is for bystanders, all else means the enemy.
    static Side ReadSide(const std::string& side);

  private:
    Unit Make(const Json& authored, const Battle& battle) const;
    void DealToElites(Battle& battle) const;

    Json _authored = Json::Object();
};

#pragma once
#include "base/Json.h"

#include <cstdint>

struct HeroProgress;
struct Profile;
struct Request;
struct World;

// The experience that a hero gets, in battle or elsewhere. Each new level brings a card of his class.
struct Experience {
    std::int64_t Before = 0, LevelBefore = 0, Level = 0;
    Json Cards = Json::List();  // the records of the cards that came with new levels

    static constexpr int MostLevels = 15, MostRenown = 3;

    // Experience for a victory of a hero of level `level` in an area of level `area`. `tiers`: the sum of
    // experience for each level. Heroes who are not above the area's level get more, so that playing the main
    // areas once brings them to each area's level.
    static int OfVictory(const Json& tiers, int level, int area);
    // Experience for a raid on an opponent of this strength.
    static int OfRaid(const Json& tiers, int strength);
    // Experience for a victory in the campaign's first level: as much as a hero needs for level 2.
    static int OfFirstVictory(const Json& tiers);

    // Whether the hero can still reach a higher level or renown.
    static bool CanLearn(const HeroProgress& hero);
    static bool CanGainRenown(const HeroProgress& hero);
    static Experience Add(Request& request, int hero, std::int64_t gained);
    // Adds experience for renown, which improves the hero's skills. Returns how much he had before.
    static std::int64_t AddRenown(Profile& player, const World& world, int hero, std::int64_t gained);
};

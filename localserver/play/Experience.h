#pragma once
#include "base/Json.h"

#include <cstdint>

struct HeroProgress;
struct Profile;
struct Request;
struct World;

// What a hero learns, in battle and elsewhere. With each new level comes a card of his class.
struct Experience {
    std::int64_t Before = 0, LevelBefore = 0, Level = 0;
    Json Cards = Json::List();  // their records

    static constexpr int MostLevels = 15;

    // What a victory teaches a hero of this level in an area of that one; "tiers" are the experience of each
    // level. Whoever isn't ahead of the area learns more: the main road, walked once, brings him to all of
    // it.
    static int OfVictory(const Json& tiers, int level, int area);
    // One that is no part of the road: a raid on somebody so strong.
    static int OfRaid(const Json& tiers, int strength);
    // The player's very first one is worth a whole level.
    static int OfFirstVictory(const Json& tiers);

    // Whether there is a level, or a renown, that the hero has not reached.
    static bool CanLearn(const HeroProgress& hero);
    static bool CanGainRenown(const HeroProgress& hero);
    static Experience Add(Request& request, int hero, std::int64_t gained);
    // Renown makes the hero's skills better. Returns what the hero had.
    static std::int64_t AddRenown(Profile& player, const World& world, int hero, std::int64_t gained);
};

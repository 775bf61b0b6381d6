#pragma once
#include "base/Json.h"

#include <cstdint>

struct Profile;
struct Request;
struct World;

// What a hero learns, in battle and elsewhere. With each new level comes a card of his class.
struct Experience {
    std::int64_t Before = 0, LevelBefore = 0, Level = 0;
    Json Cards = Json::List();  // their records

    static constexpr int MostLevels = 15;

    // Whether there is a level, or a renown, that he has not reached.
    static bool CanLearn(const Json& hero);
    static bool CanGainRenown(const Json& hero);
    static Experience Add(Request& request, int hero, std::int64_t gained);
    // Renown makes his skills better. Returns what he had.
    static std::int64_t AddRenown(Profile& player, const World& world, int hero, std::int64_t gained);
};

#pragma once
#include "base/Json.h"

#include <cstdint>
#include <string>

struct Area;
struct Profile;
struct World;

// The conditions for entering an area: opening times, tries, toll, heroes and cards.
namespace Tolls {

// Why the area is closed to the player now, and for how long; empty if he can enter.
std::string WhyClosed(const Profile& profile, const Area& area, std::int64_t now);
// Tells a player whose heroes have too low a level for the area how to raise it; empty if they have it.
std::string WhatHeLacks(const Profile& profile, const Area& area);
// The key "entry" of the area's record: today's tries, and the toll. Null without any.
Json Entry(const Profile& profile, const Area& area, std::int64_t now);
// Seconds until an area with opening times closes; 0 when it is closed.
std::int64_t SecondsOpen(const Area& area, std::int64_t now);

// Called when the player begins the area: refuses him if it is closed, or if he has no tries left for today
// or too few gems for the toll.
void Ask(Profile& profile, const Area& area, std::int64_t now);
// Counts the try and takes the toll if Ask was called before: once for all levels of the area.
void Take(Profile& profile, const Area& area, std::int64_t now);
// Refuses a party that the area or the challenge does not allow.
void Check(const World& world, const Profile& profile, const Area& area, int deck,
           const std::string& challenge);

}  // namespace Tolls

#pragma once
#include "base/Json.h"

#include <cstdint>

struct Request;
struct World;

// With the end of a week all who have a place in the war get the prize that stands beside it, whether they
// have played in that week or not, and all who have stood in the gauntlet that of their place there.
namespace Prizes {

// What this place brings by such a table, or null: each key is the worst place that gets these rewards, the
// best come first.
Json Of(const Json& table, int place);

// The first request of a new week decides the places, whenever the players come back.
void Decide(World& world, std::int64_t now);
// Older servers have kept the player's place in the war until he came.
void TakeOver(Request& request);

}  // namespace Prizes

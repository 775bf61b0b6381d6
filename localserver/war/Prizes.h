#pragma once
#include "base/Json.h"

#include <cstdint>

struct Request;
struct World;

// With the end of a week whoever has a place in the war gets the prize that stands beside it, whether he has
// played in that week or not, and whoever has stood in the gauntlet that of his place there.
namespace Prizes {

// What this place brings by such a table, or null: each key is the worst place that gets these rewards, the
// best come first.
Json Of(const Json& table, int place);

// The first request of a new week decides the places, whenever the players come back.
void Decide(World& world, std::int64_t now);
// Older servers have kept his place in the war until he came.
void TakeOver(Request& request);

}  // namespace Prizes

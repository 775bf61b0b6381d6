#pragma once
#include "base/Json.h"

#include <cstdint>

struct Request;
struct World;

// The prizes at the end of a week: for the best places in the war, even if a player has not fought in that
// week, and for the best places in the gauntlet.
namespace Prizes {

// The rewards for this place, or null. Each key of the table is the worst place that gets its rewards; the
// best place comes first.
Json Of(const Json& table, int place);

// Called before each request: at the first one of a new week all players get the prizes of their places.
void Decide(World& world, std::int64_t now);
// Older servers have stored the player's place in the war until he signed in.
void TakeOver(Request& request);

}  // namespace Prizes

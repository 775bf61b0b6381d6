#pragma once
#include "base/Json.h"
#include "people/Ranking.h"

#include <cstdint>

class Veterans;
class Fight;
struct Request;
struct World;

// The area with endless waves: players compete each week for who survives the most.
namespace Gauntlet {

// Stores the player's best result. Returns "plg" of the claim, with his place among all players; null in
// other areas, and if he has survived no wave.
Json Score(Request& request, const Fight& fight, const Veterans& veterans, bool isWon);

// The best results of players and villagers in the week of `now`; empty for other areas.
Ranking RankingOf(const World& world, int area, std::int64_t now);

// The place of this result. Players with equal results all get one place lower than a single one would: two
// winners are both second.
int PlaceOf(const Ranking& ranking, int userID, std::int64_t best);

// Called at the first request of a week, and after a start of the server: gives prizes for the results of
// past weeks, and clears them.
void EndRound(World& world, std::int64_t now);
// Shows the player the area anew when a new week has begun.
void Meet(Request& request);

// Updates the player's place, which other players may have changed.
void Rank(Request& request);

}  // namespace Gauntlet

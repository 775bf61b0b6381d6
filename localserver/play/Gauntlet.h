#pragma once
#include "base/Json.h"
#include "people/Ranking.h"

#include <cstdint>

class Veterans;
class Fight;
struct Request;
struct World;

// Where waves come without end, it counts how many the player has stood.
namespace Gauntlet {

// Keeps the player's best result. Returns how he has done among all players: "plg" of the claim, or null
// elsewhere.
Json Score(Request& request, const Fight& fight, const Veterans& veterans, bool isWon);

// The best results of players and villagers there, in the round that is on then; of nobody where waves end.
Ranking RankingOf(const World& world, int area, std::int64_t now);

// The place of this result. Equal ones share the place below the one that they have earned.
int PlaceOf(const Ranking& ranking, int userID, std::int64_t best);

// To be called while the first request of a week is answered: the places of the last round bring prizes, and
// everybody begins anew.
void EndRound(World& world, std::int64_t now);
// Tells the player of each new round.
void Meet(Request& request);

// Where the player's best result stands now: others may have passed him.
void Rank(Request& request);

}  // namespace Gauntlet

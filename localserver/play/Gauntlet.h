#pragma once
#include "base/Json.h"
#include "people/Ranking.h"

class Veterans;
class Fight;
struct Request;
struct World;

// Where waves come without end, it counts how many he has stood.
namespace Gauntlet {

// Keeps his best result. Returns how he has done among all players: "plg" of the claim, or null elsewhere.
Json Score(Request& request, const Fight& fight, const Veterans& veterans);

// The best results of players and villagers there; of nobody where waves end.
Ranking RankingOf(const World& world, int area);

// Where his best result stands now: others may have passed him.
void Rank(Request& request);

}  // namespace Gauntlet

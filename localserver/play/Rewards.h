#pragma once
#include "base/Json.h"

struct Occasion;
struct Progress;
struct Request;

// Who is paid what for a victory, and when, as it is authored. Money comes with each one. A card or a hero
// comes once, however often he walks there and begins the story anew; what the story needs comes with each
// telling.
namespace Rewards {

// A card of this level, or of its story, that he has won before.
bool HasBeenGiven(const Request& request, const Occasion& where, const Json& reward);
// For the level. It pays more in a challenge.
Json OfLevel(const Request& request, const Occasion& where, const Json& authored, const Progress& progress);
// For the area or the challenge that is complete with it.
Json OfArea(const Request& request, const Occasion& where, const Progress& progress);

}  // namespace Rewards

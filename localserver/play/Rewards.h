#pragma once
#include "base/Json.h"

struct Occasion;
struct Profile;
struct Progress;
struct Request;

// Who is paid what for a victory, and when, as it is authored. Money comes with each one. A card or a hero
// comes once, however often he walks there and begins the story anew; what the story needs comes with each
// telling.
namespace Rewards {

// A card that a scene of this level has given the player, whatever he had answered then. Of another answer he
// gets the one that belongs to it.
bool HasBeenGiven(const Request& request, const Occasion& where, const Json& reward);
void NoteGiven(Profile& player, const Occasion& where, const Json& reward);
// The story begins anew, and gives once more what it needs.
void TakeBackStory(Request& request);
// Older servers have noted only where the player has been: what a level there can give, and he has had, is
// from it.
void TakeOver(Request& request);
// For the level. It pays more in a challenge.
Json OfLevel(const Request& request, const Occasion& where, const Json& authored, const Progress& progress);
// For the area or the challenge that is complete with it.
Json OfArea(const Request& request, const Occasion& where, const Progress& progress);

}  // namespace Rewards

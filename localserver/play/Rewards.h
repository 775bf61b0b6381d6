#pragma once
#include "base/Json.h"

class CardList;
struct Area;
struct Occasion;
struct Profile;
struct Progress;
struct Request;

// The rewards of victories, in the form of the world's files. A level's money, and what lies in chests, comes
// with each victory. All else comes only once, even if the player plays the area or the story again; but
// cards that the story needs come once in each playthrough.
namespace Rewards {

// Gives the reward to the player, and opens packs and crates. Returns what was in these; null for all else. A
// new hero has the level of the player's least experienced one.
Json Give(Request& request, const Json& authored);
// Whether a scene of this level has given the player this card before.
bool HasBeenGiven(const Request& request, const Occasion& where, const Json& reward);
void NoteGiven(Profile& player, const Occasion& where, const Json& reward);
// Called when the story begins anew: takes the cards away that the story needs and will give again.
void TakeBackStory(Request& request);
// Older servers have not noted which cards levels have given. If the player has passed a level and has had a
// card that it can give, the card counts as given. A card that the story needs counts only if he has it now.
void TakeOver(Request& request);
// The rewards of the level; in a challenge it pays more money.
Json OfLevel(const Request& request, const Occasion& where, const Json& authored, const Progress& progress);
// The rewards for first completing the area in this playthrough of the story: without those that an earlier
// playthrough has given, except for cards that the story needs.
Json LeftIn(const Profile& player, const Area& area, const CardList& cards);
// The rewards of the area or the challenge that this victory has completed.
Json OfArea(const Request& request, const Occasion& where, const Progress& progress);

}  // namespace Rewards

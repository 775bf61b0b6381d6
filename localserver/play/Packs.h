#pragma once
#include "base/Json.h"

#include <string>
#include <vector>

struct Profile;
struct Request;

// Packs hold cards by chance, and their best card is the rarer the better the luck. Who had none for long is
// sure of one, and told how soon.
namespace Packs {

// Gives the cards to the player and returns them, as rewards are authored.
Json Open(Request& request, const std::string& kind);
// The same for a crate, as it is authored: one of the goods in each of its slots.
Json OpenCrate(Request& request, const Json& crate);
// Whatever is laid face down before the player is noted here.
void NoteDealt(Request& request, const Json& reward);
// A player who has closed the game before he saw what was dealt reads it at the next start.
void TellUnseen(Profile& player);
// The player has seen it if he goes on playing, or tells it: "seen" is the time up to which he has looked at
// everything.
void NoteSeen(Request& request, bool goesOn);
std::string TakeDealt(Profile& player);  // their names, for a caller who tells them himself
// One of these by chance, of those that the player's heroes can use and a deck still takes if there are any;
// 0 for none.
int Choose(Request& request, const std::vector<int>& cards);

}  // namespace Packs

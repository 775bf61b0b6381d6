#pragma once
#include "base/Json.h"

#include <string>
#include <vector>

struct Profile;
struct Request;

// Packs of random cards. After a number of packs without a card of a high rarity, such a card is sure to
// come; the player sees how many packs he still has to open for it at most.
namespace Packs {

// Gives the cards to the player and returns them in the form of the world's files.
Json Open(Request& request, const std::string& kind);
// The same for a crate of the world's files: one of the goods in each of its slots.
Json OpenCrate(Request& request, const Json& crate);
// Notes a reward that clients show face down.
void NoteDealt(Request& request, const Json& reward);
// Called when the game starts: sends the player a message about noted rewards and purchases that he has not
// seen.
void TellUnseen(Profile& player);
// Clears the noted rewards and purchases if the player has seen them: he goes on playing, or the client says
// so with "seen", the time up to which he has seen all.
void NoteSeen(Request& request, bool goesOn);
std::string TakeDealt(Profile& player);  // clears the noted rewards and returns their names
// A random one of these cards, if possible one that the player's heroes can use and of which he has too few;
// 0 without cards.
int Choose(Request& request, const std::vector<int>& cards);

}  // namespace Packs

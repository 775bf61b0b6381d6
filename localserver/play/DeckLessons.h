#pragma once
#include "base/Json.h"

struct Request;

// After some battles the client has a tutorial about decks, which the player has to finish before he can go
// on. If he leaves before, he comes back to the summary of that battle.
namespace DeckLessons {

// Whether the tutorial after the player's last battle is due: his deck lacks cards or gear that he could add.
bool AreDue(const Request& request);
// The record that leads back to the tutorial after the last battle; null if none is due. Call before the
// battle is closed.
Json Next(const Request& request);
// Called when the client has started anew: restores the battle whose tutorial is still due.
void Repeat(Request& request);

}  // namespace DeckLessons

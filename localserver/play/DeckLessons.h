#pragma once
#include "base/Json.h"

struct Request;

// After some battles the player's client teaches him to prepare his deck, and only from there the way leads
// on. A player who was away before he had done so comes back to the summary of that battle.
namespace DeckLessons {

// Whether the deck that has fought the player's last battle lacks something that he can learn to add.
bool AreDue(const Request& request);
// What leads back to the lesson that follows the player's last battle, before that is closed; null when none
// is due.
Json Next(const Request& request);
// The player has started his client anew: a lesson that is still due waits for him.
void Repeat(Request& request);

}  // namespace DeckLessons

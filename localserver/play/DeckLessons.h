#pragma once
#include "base/Json.h"

struct Request;

// After some battles his client teaches him to prepare his deck, and only from there the way leads on.
// Whoever was away before he had done so comes back to the summary of that battle.
namespace DeckLessons {

// Whether the deck that has fought his last battle lacks something that he can learn to add.
bool AreDue(const Request& request);
// What leads back to the lesson that follows his last battle, before that is closed; null when none is due.
Json Next(const Request& request);
// He has started his client anew: a lesson that is still due waits for him.
void Repeat(Request& request);

}  // namespace DeckLessons

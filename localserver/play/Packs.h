#pragma once
#include "base/Json.h"

#include <string>

struct Profile;
struct Request;

// Packs hold cards by chance, and their best card is the rarer the better the luck. Who had none for long is
// sure of one, and told how soon.
namespace Packs {

// Gives the cards to the player and returns them, as rewards are authored. "least" is the rarity of the best.
Json Open(Request& request, const std::string& kind, int least = 0);

}  // namespace Packs

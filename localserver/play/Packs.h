#pragma once
#include "base/Json.h"

#include <string>

struct Profile;
struct Request;

// Packs hold cards by chance, and their best card is the rarer the better the luck. Who had none for long is
// sure of one, and told how soon.
namespace Packs {

// Gives the cards to the player and returns them, as rewards are authored.
Json Open(Request& request, const std::string& kind);
// The same for a crate, as it is authored: one of the goods in each of its slots.
Json OpenCrate(Request& request, const Json& crate);

}  // namespace Packs

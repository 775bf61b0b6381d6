#pragma once
#include "base/Json.h"

struct Request;

// The requests of clans.
namespace ClanPages {

Json Answer(Request& request);   // "clan"
Json Section(Request& request);  // "clan" of a reply: the player's clan, or {"leave": 1} without one

}  // namespace ClanPages

#pragma once
#include "base/Json.h"

struct Request;

// What players do with clans.
namespace ClanPages {

Json Answer(Request& request);   // "clan"
Json Section(Request& request);  // "clan" of a reply: the player's own, or that there is none

}  // namespace ClanPages

#pragma once
#include "base/Json.h"

struct Request;

// The requests of the war: raids, and the player's own keep.
namespace WarPages {

Json Answer(Request& request);  // "war"

}  // namespace WarPages

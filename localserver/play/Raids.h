#pragma once
#include "base/Json.h"

struct Request;

// Battles against the keep of another player: his heroes and deck, played by the opponent, on his
// battlefield.
namespace Raids {

Json Start(Request& request);  // "war" with "start" or "startTest"

}  // namespace Raids

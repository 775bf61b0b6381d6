#pragma once
#include "base/Json.h"

struct Request;

// What players do in the war: raids, and what they prepare for those of others.
namespace WarPages {

Json Answer(Request& request);  // "war"

}  // namespace WarPages

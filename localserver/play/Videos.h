#pragma once
#include "base/Json.h"

struct Request;

// Videos that are watched for gems, now and then, or for the locked card of a battle.
namespace Videos {

// Where one may be watched now: "ads".
Json Section(const Request& request);
Json Answer(Request& request);

}  // namespace Videos

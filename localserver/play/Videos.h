#pragma once
#include "base/Json.h"

struct Profile;
struct Request;

// Videos that are watched for gems, now and then, or for the locked card of a battle.
namespace Videos {

// Where one may be watched now: "ads".
Json Section(const Request& request);
Json Answer(Request& request);
// The player has the locked card of this battle: a video that he still watches for it brings no other.
void NoteOpened(Profile& player, int battle);

}  // namespace Videos

#pragma once
#include "base/Json.h"

struct Profile;
struct Request;

// Videos that players watch for gems, every four hours, or for the locked card of a battle.
namespace Videos {

// The section "ads": for what the player can watch a video now.
Json Section(const Request& request);
Json Answer(Request& request);
// Called when the player has got the locked card of this battle: a video that he is still watching for it
// brings no second one.
void NoteOpened(Profile& player, int battle);

}  // namespace Videos

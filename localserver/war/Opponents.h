#pragma once
#include "base/Json.h"

struct Profile;
struct Request;

// Whom a player may raid: three at a time, for some minutes or until he has chosen one. Others come for gems.
namespace Opponents {

Json Find(Request& request);  // "war" with "find"
// What a raid on this one is about. Refuses an opponent who was not offered to the player; the others are
// gone too.
Json Choose(Request& request, int userID);
// By the next day this one has mended everything, and may be offered again.
void NoteBeaten(Profile& player, int userID, std::int64_t now);

// "win" and "loss" of the attacker's score, and the "gold" that the attacker can take.
Json StakesOf(int attackerScore, const Profile& defender);
int StrengthOf(const Profile& defender);  // the level of the heroes who defend the keep

}  // namespace Opponents

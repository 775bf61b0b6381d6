#pragma once
#include "base/Json.h"

struct Profile;
struct Request;

// Whom a player may raid: three at a time, for some minutes or until he has chosen one. Others come for gems.
namespace Opponents {

Json Find(Request& request);  // "war" with "find"
// What a raid on this one is about. Refuses whoever was not offered to him; the others are gone too.
Json Choose(Request& request, int userID);
// By the next day he has mended everything, and may be offered again.
void NoteBeaten(Profile& player, int userID, std::int64_t now);

// "win" and "loss" of the attacker's score, and the "gold" that he can take.
Json StakesOf(int attackerScore, const Profile& defender);
int StrengthOf(const Profile& defender);  // the level of the heroes who defend him

}  // namespace Opponents

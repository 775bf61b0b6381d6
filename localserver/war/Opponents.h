#pragma once
#include "base/Json.h"

struct Profile;
struct Request;

// The opponents that a player may raid: three at a time, for some minutes or until he has chosen one. For
// gems he gets others at once.
namespace Opponents {

Json Find(Request& request);  // "war" with "find"
// Chooses an opponent and returns the stakes of the raid. Refuses one that was not offered. The whole offer
// ends.
Json Choose(Request& request, int userID);
// Notes a beaten opponent, who is not offered again for a day unless there are too few others.
void NoteBeaten(Profile& player, int userID, std::int64_t now);

// The stakes of a raid: "win" and "loss" change the attacker's score; he can take the "gold".
Json StakesOf(int attackerScore, const Profile& defender);
int StrengthOf(const Profile& defender);  // the average level of the heroes who defend the keep

}  // namespace Opponents

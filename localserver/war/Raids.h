#pragma once
#include "base/Json.h"

#include <cstdint>

struct Occasion;
struct Profile;
struct Request;
struct World;

// Battles against the keep of another player: the computer plays the defender's heroes and deck, on the
// defender's battlefield.
namespace Raids {

Json Start(Request& request);  // "war" with "start" or "startTest"

// Called when the raid is over: changes the scores and the gold of both. The attacker reads it in his claim,
// the defender in a report.
void Settle(Request& request, const Occasion& where, bool isWon, Json& claim);

// Changes the defender's score and gold. Returns the report for him.
Json Suffer(const World& world, Profile& defender, const Profile& attacker, const Json& stakes, bool isHeld,
            std::int64_t now);

}  // namespace Raids

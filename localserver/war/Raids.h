#pragma once
#include "base/Json.h"

#include <cstdint>

struct Occasion;
struct Profile;
struct Request;
struct World;

// Battles against the keep of another player: the defender's heroes and deck, played by the opponent, on the
// defender's battlefield.
namespace Raids {

Json Start(Request& request);  // "war" with "start" or "startTest"

// It is over: moves the scores and the gold of both, tells the attacker in his claim and the defender by a
// report.
void Settle(Request& request, const Occasion& where, bool isWon, Json& claim);

// The defender loses or gains by it. Returns what the defender reads of it.
Json Suffer(const World& world, Profile& defender, const Profile& attacker, const Json& stakes, bool isHeld,
            std::int64_t now);

}  // namespace Raids

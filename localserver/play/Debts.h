#pragma once
#include "base/Json.h"

#include <cstdint>
#include <string>

struct Profile;
struct Request;
struct World;

// Rewards that players have earned over a time: in an event, a clan quest, a week or a day. They are noted in
// the profile when that time ends; for a won clan quest, and for sums of points in an event, at once. They
// wait there until the player's next request at the latest.
namespace Debts {

// Notes the rewards of all that has ended since the last request, for all players. Called before a request is
// answered.
void Decide(World& world, std::int64_t now);
// The same for this player's daily quests, and for what his keep has earned in past weeks.
void EndOwn(Request& request);
// Notes that the player has earned these rewards at the time `when`.
void Note(Profile& player, std::int64_t when, const std::string& text, const Json& rewards);
// Moves all noted rewards into the player's inbox, in the order of their times.
void Pay(Request& request);

}  // namespace Debts

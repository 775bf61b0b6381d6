#pragma once
#include "base/Json.h"

#include <cstdint>
#include <string>

struct Profile;
struct Request;
struct World;

// What somebody has earned is noted in his profile when it has ended: an event, a clan quest, a week or his
// day. There it waits for him, however long, whatever has become of him, his clan and the others by then.
namespace Debts {

// Decides all that has ended since the last request, for everybody, before anything else is answered.
void Decide(World& world, std::int64_t now);
// The same for what ends for this player alone: his day, and the week of his keep.
void EndOwn(Request& request);
// The player has earned these rewards at that time.
void Note(Profile& player, std::int64_t when, const std::string& text, const Json& rewards);
// Puts everything that waits for the player into his inbox, in the order in which he has earned it.
void Pay(Request& request);

}  // namespace Debts

#pragma once
#include "base/Json.h"

#include <cstdint>

struct Request;

// What waits in the menu for a player who signs in, or plays on for an hour.
namespace Daily {

// Writes to the player of the login of the day and its gems.
void Greet(Request& request);
// All that was written to the player, "msgs": each message has a number, and comes again until a client has
// told with "msid" that it has arrived.
Json Messages(Request& request);
// The fifth day's reward, or the gems of the day: "timedEvent".
Json Claim(Request& request);
// How often the player will still get the gems that he has bought for some days.
std::int64_t PaymentsLeft(const Request& request);

}  // namespace Daily

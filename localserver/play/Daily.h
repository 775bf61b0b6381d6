#pragma once
#include "base/Json.h"

#include <cstdint>

struct Request;

// Daily rewards, and the messages that wait in the player's menu.
namespace Daily {

// Adds the messages for the daily login and the daily gems.
void Greet(Request& request);
// The player's messages, "msgs". Each has a number, and is sent again until a client confirms it with "msid".
Json Messages(Request& request);
// The request "timedEvent": claims the fifth day's reward, or the daily gems.
Json Claim(Request& request);
// The number of days for which the player still gets the daily gems that he has bought.
std::int64_t PaymentsLeft(const Request& request);

}  // namespace Daily

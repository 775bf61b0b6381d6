#pragma once
#include "base/Json.h"

#include <cstdint>

struct Request;

// What waits in the menu for whoever signs in, or plays on for an hour.
namespace Daily {

// Messages, the login of the day and its gems: "msgs".
Json Messages(Request& request);
// The fifth day's reward, or the gems of the day: "timedEvent".
Json Claim(Request& request);
// How often he will still get the gems that he has bought for some days.
std::int64_t PaymentsLeft(const Request& request);

}  // namespace Daily

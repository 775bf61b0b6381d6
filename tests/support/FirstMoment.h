#pragma once
#include <cstdint>

// Each server that a test starts begins at this moment, whatever the day outside: on Thursday, 1 January
// 2026, at nine o'clock (UTC). A week of the war and an event have just begun, and the whole world is open. A
// test about midnight, about a week's end or about opening hours moves the clock to the moment that it means.
inline constexpr std::int64_t FirstMoment = 1'767'225'600 + 9 * 3600;

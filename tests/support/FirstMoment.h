#pragma once
#include <cstdint>

// The clock of each server that a test starts begins at this moment: Thursday, 1 January 2026, at nine
// o'clock (UTC). A week of the war and an event have just begun, and no area is closed. Tests about midnight,
// the end of a week or a closed area set the clock ahead.
inline constexpr std::int64_t FirstMoment = 1'767'225'600 + 9 * 3600;

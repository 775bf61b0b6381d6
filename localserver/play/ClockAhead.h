#pragma once
#include <cstdint>

struct Profile;

// Mends a player's times after the machine's clock was ahead, by hours or a month. Otherwise he would wait
// until that time is reached: for his heroes, his attacks, the prize of a week.
namespace ClockAhead {

// Returns whether something was changed.
bool PutRight(Profile& player, std::int64_t now);

}  // namespace ClockAhead

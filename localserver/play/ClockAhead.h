#pragma once
#include <cstdint>

struct Profile;

// The machine's clock may have been ahead, by hours or by a month. What a player has noted since would let
// him wait until it is really that late: for his heroes, his attacks, the prize of a week. What lies in the
// future is no later than now.
namespace ClockAhead {

// False for a player who has nothing to be put right.
bool PutRight(Profile& player, std::int64_t now);

}  // namespace ClockAhead

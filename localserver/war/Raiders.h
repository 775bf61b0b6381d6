#pragma once

#include <cstdint>

struct Request;
struct World;

// Villagers who raid the player's keep every 9 to 15 hours. These raids are not played: strength and chance
// decide.
namespace Raiders {

// Carries out all such raids since the player's last request.
void Come(Request& request);
// Does the same for all players, up to this time.
void ComeToAbsent(World& world, std::int64_t until);

}  // namespace Raiders

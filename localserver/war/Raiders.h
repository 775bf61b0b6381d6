#pragma once

#include <cstdint>

struct Request;
struct World;

// Villagers who raid the player's keep every few hours. Nobody watches: strength and chance decide.
namespace Raiders {

// All raiders who have come since the player's last request.
void Come(Request& request);
// To everybody, whether the owner is there or not.
void ComeToAbsent(World& world, std::int64_t until);

}  // namespace Raiders

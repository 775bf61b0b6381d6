#pragma once

#include <cstdint>

struct Request;
struct World;

// Villagers who raid the player's keep every few hours. Nobody watches: strength and chance decide.
namespace Raiders {

// Whoever has come since his last request.
void Come(Request& request);
// To everybody, whether he is there or not.
void ComeToAbsent(World& world, std::int64_t until);

}  // namespace Raiders

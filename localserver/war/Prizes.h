#pragma once
#include <cstdint>

struct Request;
struct World;

// With the end of a week whoever has raided somebody in it gets the prize of his place in the war.
namespace Prizes {

// The first request of a new week decides the places, whenever the players come back.
void Decide(World& world, std::int64_t now);
// Puts his prize into the inbox.
void Give(Request& request);

}  // namespace Prizes

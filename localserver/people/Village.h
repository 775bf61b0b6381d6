#pragma once
#include <cstdint>

struct World;

// What villagers do by themselves. The server has no timer for it: all that is due happens at the next
// request.
namespace Village {

// Villagers talk in the public chat, answer letters, and accept applicants to their clans.
void Wake(World& world);

}  // namespace Village

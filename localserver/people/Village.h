#pragma once
#include <cstdint>

struct World;

// What villagers do by themselves. Nobody waits for it: whatever is due happens when the server is next asked
// for anything.
namespace Village {

// They talk where a player listens, answer letters, and read the applications to their clans.
void Wake(World& world);

}  // namespace Village

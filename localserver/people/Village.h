#pragma once
#include <cstdint>

struct World;

// What happens without a request of a player. The server has no timer for it: all that is due happens at the
// next request, or the next message or ping of a chat.
namespace Village {

// Notes the rewards of events, quests and weeks that have ended. Villagers talk in the public chat, answer
// letters, accept applicants to their clans and promote recruits.
void Wake(World& world);

}  // namespace Village

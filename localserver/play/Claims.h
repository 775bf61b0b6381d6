#pragma once
#include "base/Json.h"
#include "battle/story/Traveller.h"

class Fight;
struct Profile;
struct Request;

// What a battle has brought. It is paid when the battle ends, and told when the player asks for it, as often
// as he does until he has gone on.
namespace Claims {

// Experience, wounds, rewards, progress and quests. Returns what the last element of the battle tells.
Json Settle(Request& request, const Fight& fight, Outcome outcome, const Json& rewards);
Json Claim(Request& request);  // "claim"
// Whether the player has not heard yet what it has brought: until then nothing else tells it.
bool AreWithheld(const Profile& player);
void Tell(Profile& player);  // the player hears it now
// The player gives up: that is a defeat, without experience.
void GiveUp(Request& request, const Fight& fight);
// The card of this battle that only a video or the premium account opens; or null.
Json LockedCard(const Profile& player, int battle);
// Gives it to the player; false when there is none.
bool OpenCard(Request& request, int battle);
// Whether this battle was the player's last one, and has brought all that it brings.
bool AreOf(const Profile& player, int battle);
// The player as his client knows him before he has claimed: without the cards that he has won.
Profile BeforeClaim(Profile player);
// The player goes on, or wants to know nothing more of it: then he is told now what he has won.
void Close(Request& request);

}  // namespace Claims

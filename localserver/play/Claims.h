#pragma once
#include "base/Json.h"
#include "battle/story/Traveller.h"

class Fight;
struct Profile;
struct Request;

// What a battle has brought. It is paid when the battle ends, and told when the player asks for it, as often
// as he does until he has seen it.
namespace Claims {

// Experience, wounds, rewards, progress and quests. Returns what the last element of the battle tells.
Json Settle(Request& request, const Fight& fight, Outcome outcome, const Json& rewards);
Json Claim(Request& request);  // "claim"
// He gives up: that is a defeat, without experience.
void GiveUp(Request& request, const Fight& fight);
// He has seen how it ended, or wants to know nothing more of it.
void Close(Profile& player);

}  // namespace Claims

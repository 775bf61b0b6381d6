#pragma once
#include "base/Json.h"
#include "battle/story/Traveller.h"

struct Occasion;
struct Request;

// What a battle has brought. It is paid when the battle ends, and told when the player asks for it, as often
// as he does until he has seen it.
namespace Claims {

// Experience, wounds, rewards, progress and quests. Returns what the last element of the battle tells.
Json Settle(Request& request, const Occasion& occasion, Outcome outcome, const Json& rewards);
Json Claim(Request& request);  // "claim"

}  // namespace Claims

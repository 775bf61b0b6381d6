#pragma once
#include "base/Json.h"
#include "battle/story/Traveller.h"

class Fight;
struct Profile;
struct Request;

// The rewards of a battle. The player gets them when the battle ends, but clients are told only when he
// claims them. He can repeat the claim until the battle is closed.
namespace Claims {

// Gives experience, wounds, rewards, progress and quests. Returns keys for the last element of "actions",
// which ends the battle.
Json Settle(Request& request, const Fight& fight, Outcome outcome, const Json& rewards);
Json Claim(Request& request);  // "claim"
// Whether the client has not been told the rewards yet: until then no other reply may show them.
bool AreWithheld(const Profile& player);
void Tell(Profile& player);  // notes that the client is told the rewards
// Closes the battle, which the player gives up. If it is still running, it counts as a defeat without
// experience; a test raid does not count.
void GiveUp(Request& request, const Fight& fight);
// The card from this battle that only a video or the premium account unlocks; null without one.
Json LockedCard(const Profile& player, int battle);
// Gives the locked card to the player; false without one.
bool OpenCard(Request& request, int battle);
// Whether this was the player's last battle, and its rewards have been given.
bool AreOf(const Profile& player, int battle);
// The player as the client knows him before the claim: without the cards that he has won.
Profile BeforeClaim(Profile player);
// Deletes the battle when the player goes on. If he has not claimed his rewards, he is told them now.
void Close(Request& request);

}  // namespace Claims

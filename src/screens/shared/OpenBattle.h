#pragma once

// A player's battle that waits for him.
namespace OpenBattle {

// Whether an open battle of the story keeps the player from a raid, and the other way round. A box tells him
// so. False if the server's rules allow both.
bool StopsRaid();
bool StopsStory();

}  // namespace OpenBattle

#pragma once

// The player's running battle, which may keep him from another one.
namespace OpenBattle {

// StopsRaid: whether a running battle of the story keeps the player from a raid; StopsStory: the reverse. If
// so, a box tells him. False if the server's rules allow both battles.
bool StopsRaid();
bool StopsStory();

}  // namespace OpenBattle

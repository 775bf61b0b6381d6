#pragma once

// A player's battle that waits for him.
namespace OpenBattle {

// Whether no raid, or no battle of the story, begins beside it: before the player chooses anything for one, a
// box says so. Only where the server's rules want it: else both may be open.
bool StopsRaid();
bool StopsStory();

}  // namespace OpenBattle

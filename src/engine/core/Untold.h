#pragma once
#include <functional>
#include <vector>

namespace engine {
class Component;
}

// What the player has done and the client has not yet sent or saved: an edited deck, purchases that are
// gathered for a second, a slider that moves. A component that holds such changes registers once how to hand
// them over. They are handed over when a screen hides, when the program is suspended or ends, before the
// player logs out or the game restarts after a maintenance, and when the scene changes.
namespace engine::Untold {

// `tell` hands the changes over. It may be called at any time, also without changes, but never after the end
// of `holder`.
void Keep(Component& holder, std::function<void()> tell);
void TellAll();
std::vector<const Component*> Holders();
// Hands over the changes of several taps together: a second after the last tap, unless TellAll comes first.
void TellSoon(Component& holder);

// While `isUnderWay` returns true, a closed client runs on without its window, for up to 4 seconds. A
// log-out, or a restart of the game after a maintenance, is put off meanwhile, for up to 5 seconds.
void WaitFor(Component& messenger, std::function<bool()> isUnderWay);
bool IsUnderWay();

}  // namespace engine::Untold

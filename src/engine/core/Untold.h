#pragma once
#include <functional>
#include <vector>

namespace engine {
class Component;
}

// What the player has done and the client still holds back: an edited deck, purchases that are gathered for a
// second, a slider that moves. The component that holds such a thing says here, once, how it is handed over.
// That is done whenever the player may be gone afterwards: a screen hides by whichever way, the program is
// suspended or ends, the scene goes.
namespace engine::Untold {

// `tell` may come at any time, also when nothing is held back. It ends with the holder.
void Keep(Component& holder, std::function<void()> tell);
void TellAll();
std::vector<const Component*> Holders();
// For what is changed by several taps: a second after the last of them, unless it was told meanwhile.
void TellSoon(Component& holder);

// A client that ends stays, unseen, while something of what it has told is on its way.
void WaitFor(Component& messenger, std::function<bool()> isUnderWay);
bool IsUnderWay();

}  // namespace engine::Untold

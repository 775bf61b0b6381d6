#pragma once
#include <functional>

namespace engine {

class Component;

// Runs `call` once: when a copy of the returned function is first called, or else in the frame after the last
// copy was destroyed. After the end of `owner` it does not run at all.
std::function<void()> Surely(Component& owner, std::function<void()> call);

}  // namespace engine

#pragma once
#include <functional>

namespace engine {

class Component;

// A callback that comes exactly once: with the first copy that is called, or a frame after the last copy is
// gone. Never after the end of `owner`.
std::function<void()> Surely(Component& owner, std::function<void()> call);

}  // namespace engine

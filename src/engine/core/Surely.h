#pragma once
#include <functional>

namespace engine {

class Component;

// An end that comes once, whatever becomes of those who are to call it: when a copy is called, or else a
// frame after the last copy is gone. Only the owner's own end keeps it from coming.
std::function<void()> Surely(Component& owner, std::function<void()> call);

}  // namespace engine

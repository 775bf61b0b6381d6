#pragma once
#include "engine/core/Object.h"

namespace engine {

// The component of this class on an object or below it, switched off or not. Throws Fault if there is none.
template <class T>
T& Part(const Object& object) {
    return *Ref<T>(object.GetBelow<T>(Parts::All));
}

}  // namespace engine

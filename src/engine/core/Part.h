#pragma once
#include "engine/core/Object.h"

namespace engine {

// What belongs to an object, there or below, also while it is switched off. A caller who asks for what nobody
// has authored ends his callback there.
template <class T>
T& Part(const Object& object) {
    return *Ref<T>(object.GetBelow<T>(Parts::All));
}

}  // namespace engine

#pragma once
#include "engine/core/Object.h"

namespace engine {

// For components of which a scene has one, reached through `T::Instance`: the first stays, a later one is
// destroyed with its object. Returns whether this one stays.
template <class T>
bool BecomeInstance(T& component) {
    if (T::Instance && !(T::Instance == &component)) {
        Destroy(component.Host());
        return false;
    }
    T::Instance = component;
    return true;
}

}  // namespace engine

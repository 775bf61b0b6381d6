#pragma once
#include "engine/core/Object.h"

#include <memory>
#include <string>
#include <vector>

namespace engine {

// Objects outside of any scene: never active, told nothing. Files and copies are built this way and then
// enter the scene whole.
struct Prototype {
    static Object& New(std::string name, Object* parent, bool rectangle);
    static std::unique_ptr<Object> Release(Object& child);  // out of its parent, into the caller's hands
    static std::unique_ptr<Object> Clone(const Object& source);
    // Where `source` stands in the world, once it enters below `parent`.
    static void PlaceLike(const Object& source, Object& object, Object* parent);
    // Into the scene, or below an object of it. `authoredFlags`: what the file says decides what is created,
    // whatever creation notices switch off meanwhile.
    static void Enter(std::vector<std::unique_ptr<Object>> objects, Object* parent, bool authoredFlags);
};

}  // namespace engine

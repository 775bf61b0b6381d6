#pragma once
#include "engine/core/Object.h"

#include <memory>
#include <string>
#include <vector>

namespace engine {

// Makes objects outside of any scene: never active, with components that still wait for OnCreated. Files and
// copies are built this way and then enter the scene whole.
struct Prototype {
    static Object& New(std::string name, Object* parent, bool rectangle);
    static std::unique_ptr<Object> Release(Object& child);  // takes the child out of its parent
    static std::unique_ptr<Object> Clone(const Object& source);
    // Gives `object` the place that `source` has in the world, for when it enters below `parent`.
    static void PlaceLike(const Object& source, Object& object, Object* parent);
    // Adds the objects to the scene, or below one of its objects. `authoredFlags`: OnCreated reaches
    // every object that the file makes active, even if another object's OnCreated deactivates it meanwhile.
    static void Enter(std::vector<std::unique_ptr<Object>> objects, Object* parent, bool authoredFlags);
};

}  // namespace engine

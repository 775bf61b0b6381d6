#pragma once
#include "engine/core/Event.h"

#include <string_view>
#include <vector>

namespace engine {

class Object;

// What answers on an object to "Close", or to "Shelf.Close", which names the component's class. A file may
// only use a name that means one operation.
std::vector<Binding> FindOperations(const Object& object, std::string_view name);

}  // namespace engine

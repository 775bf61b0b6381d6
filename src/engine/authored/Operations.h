#pragma once
#include "engine/core/Event.h"

#include <string_view>
#include <vector>

namespace engine {

class Object;

// All operations of an object with the name "Close", or "Shelf.Close" with its component's class. A file may
// only use a name that fits one operation.
std::vector<Binding> FindOperations(const Object& object, std::string_view name);

}  // namespace engine

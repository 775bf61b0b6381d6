#pragma once
#include "engine/core/Event.h"

#include <string_view>
#include <vector>

namespace engine {

class Object;

// Finds operations on an object's components by a name such as "Close", or "Shelf.Close" with the component's
// class. A name in a file must fit exactly one operation.
std::vector<Binding> FindOperations(const Object& object, std::string_view name);

}  // namespace engine

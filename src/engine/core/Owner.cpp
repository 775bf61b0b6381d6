/*
 * Keeps a plain pointer to the host beside the checked reference, so an owner that has ended still
 * differs from one never set.
 */
#include "engine/core/Owner.h"

#include "engine/core/Object.h"

namespace engine {

Owner::Owner(Object& object) : _life(object), _host(&object) {}
Owner::Owner(const Component& component) : _life(component), _host(&component.Host()) {}

bool Owner::Is(const Component& component) const { return _life && _life == &component; }

std::string Owner::Path() const { return _host ? _host->Path() : std::string(); }

}  // namespace engine

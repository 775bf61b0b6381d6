#pragma once
#include "engine/core/Ref.h"

#include <string>

namespace engine {

class Component;
class Object;

// Whose a routine, a tween or a delayed call is: an object's or a component's. It ends with its owner.
class Owner {
  public:
    Owner() = default;  // nobody's: it goes on until it is done
    Owner(Object& object);
    Owner(const Component& component);

    bool HasEnded() const { return _host && !_life; }
    Object* Host() const { return _life ? _host : nullptr; }  // the object, or that of the component

    bool Is(const Component& component) const;
    std::string Path() const;  // for the log, within a callback of the owner's

  private:
    Ref<const Referable> _life{};
    Object* _host = nullptr;
};

}  // namespace engine

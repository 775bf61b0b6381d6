#pragma once
#include "engine/core/Ref.h"

#include <string>

namespace engine {

class Component;
class Object;

// The object or component to which a routine, a tween or a delayed call belongs, and with which it ends.
class Owner {
  public:
    Owner() = default;  // none: the work goes on until it is done
    Owner(Object& object);
    Owner(const Component& component);

    bool HasEnded() const { return _host && !_life; }
    Object* Host() const { return _life ? _host : nullptr; }  // the object, or that of the component

    bool Is(const Component& component) const;
    std::string Path() const;  // for the log; only valid while a callback of the owner runs

  private:
    Ref<const Referable> _life{};
    Object* _host = nullptr;
};

}  // namespace engine

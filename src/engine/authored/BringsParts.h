#pragma once

namespace engine {

// A component that makes further objects below its own object, as its authored fields say. References in the
// file may name the new objects: MakeParts is called before references are looked up.
class BringsParts {
  public:
    virtual ~BringsParts() = default;
    virtual void MakeParts() = 0;
};

}  // namespace engine

#pragma once

namespace engine {

// A component that makes objects below its own from its authored fields, before the file's references are
// looked up: the file may name these objects.
class BringsParts {
  public:
    virtual ~BringsParts() = default;
    virtual void MakeParts() = 0;
};

}  // namespace engine

#pragma once

namespace engine {

// A component that makes objects below its own from what a file says of it. They are there before the file's
// references are looked up, so that it can name them.
class BringsParts {
  public:
    virtual ~BringsParts() = default;
    virtual void MakeParts() = 0;
};

}  // namespace engine

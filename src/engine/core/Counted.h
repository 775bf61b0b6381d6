#pragma once
#include <cstddef>

namespace engine {

// Counts the living objects of a class: class Sound : public Counted<Sound>.
template <class T>
class Counted {
  public:
    static size_t Living() { return Count; }

  protected:
    Counted() { ++Count; }
    Counted(const Counted&) { ++Count; }
    Counted& operator=(const Counted&) = default;
    ~Counted() { --Count; }

  private:
    static inline size_t Count = 0;
};

}  // namespace engine

#pragma once

namespace engine {

// An interface that lower code calls and higher code implements: class Boxes : public Upward<Boxes>. Without
// an implementation, the operations of T itself are called, which do nothing.
template <class T>
class Upward {
  public:
    static T& Instance() { return *Used(); }
    static void Use(T* implementation) { Used() = implementation ? implementation : &Nobody(); }
    static void Forget(const T& implementation) {  // does nothing if another one is in use
        if (Used() == &implementation) Use(nullptr);
    }

  private:
    static T& Nobody() {
        static T nobody;
        return nobody;
    }
    static T*& Used() {
        static T* used = &Nobody();
        return used;
    }
};

}  // namespace engine

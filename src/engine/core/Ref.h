#pragma once
#include <cstddef>
#include <cstdint>
#include <type_traits>

namespace engine {

// Base of classes that a Ref can point to. EndReferences makes all references read as none, while the memory
// is freed later.
class Referable {
  public:
    Referable() = default;
    Referable(const Referable&) = delete;
    Referable& operator=(const Referable&) = delete;
    virtual ~Referable() { EndReferences(); }

    bool IsAlive() const { return !_ended; }
    void EndReferences();

  private:
    template <class>
    friend class Ref;
    uint32_t Slot() const;

    mutable uint32_t _slot = 0;
    bool _ended = false;
};

namespace detail {
uint32_t GenerationOf(uint32_t slot);
[[noreturn]] void FailOnNone();
}  // namespace detail

// Refers to an object, a component or an interface of a component without owning it. Once the target is
// destroyed, Get() returns null, and `->` and `*` throw Fault. A Ref is trivially copyable, and T may be
// incomplete where a Ref is declared.
template <class T>
class Ref {
  public:
    Ref() = default;
    Ref(std::nullptr_t) {}
    Ref(T* target) { Set(target); }
    Ref(T& target) { Set(&target); }
    template <class U>
        requires(!std::is_same_v<U, T> && std::is_convertible_v<U*, T*>)
    Ref(const Ref<U>& other) {
        Set(other.Get());
    }

    T* Get() const { return _slot != 0 && detail::GenerationOf(_slot) == _generation ? _target : nullptr; }
    explicit operator bool() const { return Get() != nullptr; }
    T* operator->() const {
        T* target = Get();
        if (!target) [[unlikely]]
            detail::FailOnNone();
        return target;
    }
    T& operator*() const { return *operator->(); }

    friend bool operator==(const Ref& a, const Ref& b) { return a.Get() == b.Get(); }
    friend bool operator==(const Ref& a, const T* b) { return a.Get() == b; }
    friend bool operator==(const Ref& a, std::nullptr_t) { return a.Get() == nullptr; }

  private:
    void Set(T* target) {
        if (!target) return;
        const Referable* referable = nullptr;
        if constexpr (std::is_convertible_v<T*, const Referable*>)
            referable = target;
        else
            referable = dynamic_cast<const Referable*>(target);
        if (!referable || !referable->IsAlive()) return;
        _target = target;
        _slot = referable->Slot();
        _generation = detail::GenerationOf(_slot);
    }

    T* _target = nullptr;
    uint32_t _slot = 0;
    uint32_t _generation = 0;
};

}  // namespace engine

#pragma once
#include <cstdint>
#include <span>
#include <type_traits>

namespace engine {

// A checksum: the same for the same contents, and almost never for others.
class Sum {
  public:
    // Only for types without gaps between their members: the bytes in a gap may differ.
    template <class T>
    void Add(const T& value) {
        Add(std::span<const T>(&value, 1));
    }
    template <class T>
    void Add(std::span<const T> values) {
        static_assert(std::is_trivially_destructible_v<T>);
        AddBytes(std::as_bytes(values));
    }
    uint64_t Value() const { return _value; }
    friend bool operator==(const Sum&, const Sum&) = default;

  private:
    void AddBytes(std::span<const std::byte> bytes);
    uint64_t _value = 0;
};

// Returns a new number at each call. Contents that are too large to be summed up in each frame take such a
// number at each change, and only the number goes into the checksum.
uint64_t NewVersion();

}  // namespace engine

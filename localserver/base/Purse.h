#pragma once
#include <cstddef>
#include <cstdint>
#include <map>
#include <optional>

// Adds up the memory that named things take. While they take more than `most` bytes together, TakeSurplus
// names the oldest one, which the caller has to delete.
template <class Name>
class Purse {
  public:
    explicit Purse(std::size_t most) : _most(most) {}

    // Sets the thing's size and makes it the newest.
    void Put(const Name& name, std::size_t bytes) {
        Remove(name);
        _things[name] = {bytes, ++_last};
        _byAge[_last] = name;
        _bytes += bytes + OfEach;
    }
    // Adds to the thing's size; its age stays.
    void Grow(const Name& name, std::size_t bytes) {
        const auto thing = _things.find(name);
        if (thing == _things.end()) return Put(name, bytes);
        thing->second.Bytes += bytes;
        _bytes += bytes;
    }
    void Remove(const Name& name) {
        const auto thing = _things.find(name);
        if (thing == _things.end()) return;
        _bytes -= thing->second.Bytes + OfEach;
        _byAge.erase(thing->second.Age);
        _things.erase(thing);
    }
    std::size_t SizeOf(const Name& name) const {
        const auto thing = _things.find(name);
        return thing == _things.end() ? 0 : thing->second.Bytes;
    }
    // Removes the oldest thing from the count and returns it for the caller to delete; none while there is
    // room.
    std::optional<Name> TakeSurplus() {
        if (_bytes <= _most) return {};
        const Name oldest = _byAge.begin()->second;
        Remove(oldest);
        return oldest;
    }

  private:
    static constexpr std::size_t OfEach = 300;  // bytes that each entry takes besides its content
    struct Thing {
        std::size_t Bytes = 0;
        std::uint64_t Age = 0;  // the oldest thing has the lowest number
    };
    const std::size_t _most;
    std::map<Name, Thing> _things{};
    std::map<std::uint64_t, Name> _byAge{};
    std::size_t _bytes = 0;
    std::uint64_t _last = 0;
};

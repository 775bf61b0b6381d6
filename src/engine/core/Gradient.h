#pragma once
#include "engine/core/Color.h"

#include <optional>
#include <string_view>
#include <vector>

namespace engine {

// A colour for each place from 0 to 1: mixed evenly between keys, held before the first and after the last.
class Gradient {
  public:
    struct Key {
        float Time = 0;
        Color Value{};
    };

    Gradient() = default;
    explicit Gradient(std::vector<Key> keys);
    // Reads "0 #ff0000, 0.8 brass, 1 #ff000000": the place and colour of each key.
    static std::optional<Gradient> Parse(std::string_view text);

    Color At(float time) const;  // white without keys
    bool IsEmpty() const { return _keys.empty(); }
    const std::vector<Key>& Keys() const { return _keys; }

  private:
    std::vector<Key> _keys{};
};

}  // namespace engine

#pragma once
#include <string_view>

namespace engine {

// The alphabetical order of names, the same on every device and in every language: by letters first, then by
// accents, then small before capital letters. Below 0 when a comes first, 0 when they are equal.
int CompareNames(std::string_view a, std::string_view b);

// For sorting, and as the order of a map.
struct NameOrder {
    using is_transparent = void;
    bool operator()(std::string_view a, std::string_view b) const { return CompareNames(a, b) < 0; }
};

}  // namespace engine

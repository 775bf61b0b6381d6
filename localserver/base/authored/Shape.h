#pragma once
#include <cstddef>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// The keys of an object in an authored file, by what they hold. A list counts as its items.
struct Shape {
    struct Part {
        std::string_view Key;  // "*" is any name, "#" any number
        const Shape* Keys;
    };

    std::string_view Texts{};    // names with spaces between them; they hold numbers as well
    std::string_view Numbers{};  // these hold nothing else
    std::vector<Part> Objects{};
    const Shape* More = nullptr;  // all that this one has, too
};

struct Slip {
    std::size_t At = 0;
    std::string What{};
};
// The first key that nobody reads where it stands, or whose value cannot be meant.
std::optional<Slip> FindSlip(std::string_view json, const Shape& shape);

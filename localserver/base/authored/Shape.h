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

    std::string_view Texts{};    // keys of texts or numbers, with spaces between them
    std::string_view Numbers{};  // keys that hold only numbers
    std::vector<Part> Objects{};
    const Shape* More = nullptr;  // another shape whose keys are allowed as well
};

struct Slip {
    std::size_t At = 0;
    std::string What{};
};
// The first key that is unknown, is repeated in its object, holds a text in place of a number, or holds an
// object in place of a text or number.
std::optional<Slip> FindSlip(std::string_view json, const Shape& shape);

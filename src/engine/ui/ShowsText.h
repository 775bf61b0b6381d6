#pragma once
#include <string>

namespace engine {

// What a widget shows as text, for tests and scripts.
struct ShowsText {
    virtual ~ShowsText() = default;
    virtual std::string ShownText() const = 0;
};

}  // namespace engine

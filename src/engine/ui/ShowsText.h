#pragma once
#include <string>

namespace engine {

// Gives tests and scripts the text that a widget shows.
struct ShowsText {
    virtual ~ShowsText() = default;
    virtual std::string ShownText() const = 0;
};

}  // namespace engine

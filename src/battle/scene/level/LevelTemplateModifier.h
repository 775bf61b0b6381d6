#pragma once
#include "engine/core/Component.h"

#include <functional>
#include <string>
#include <string_view>

// A part of a board that the server changes in the middle of a battle, by its key.
class LevelTemplateModifier : public engine::Component {
  public:
    using Done = std::function<void(LevelTemplateModifier&)>;

    std::string Index{};        // the key by which the server names this part
    std::string Description{};  // a note for authors

    virtual void RefreshAsInit(std::string_view /*value*/) {}  // shows the value at once
    // Shows the change and calls `done` at its end, unless a newer change to this part begins first.
    virtual void RefreshAsAction(std::string_view /*value*/, Done done) { done(*this); }
};

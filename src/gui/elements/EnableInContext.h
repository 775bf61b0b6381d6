#pragma once
#include "engine/core/Component.h"
#include "engine/data/EnumNames.h"

enum class ContextType { InGame, ModelDisplay };
ENUM_NAMES(ContextType, InGame, ModelDisplay)

// Marks a part of a hero's model that is there only on the board, or only over a screen.
// No asset uses it yet.
class EnableInContext : public engine::Component {
  public:
    ContextType Context = ContextType::InGame;

    // Switches the marked parts of a model on or off.
    static void UpdateContext(engine::Object& model, ContextType context);
};

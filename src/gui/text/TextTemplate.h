#pragma once
#include "engine/core/Component.h"

#include <string>

// A text with variables such as $VERB, for the label on its object.
class TextTemplate : public engine::Component {
  public:
    std::string Text{};

    // Replaces each variable by this text, here or in all active templates of a widget.
    void ApplySingle(const std::string& replacement);
    static void ApplyToChildren(engine::Object& widget, const std::string& replacement);
};

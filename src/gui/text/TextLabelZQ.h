#pragma once
#include "engine/ui/Label.h"
#include "gui/elements/GUIElement.h"

#include <string>

// Gives access to the text of the label on its object.
// No asset uses it yet.
class TextLabelZQ : public GUIElement {
  public:
    std::string text();
    void SetText(const std::string& text);
    void Refresh() {}

  private:
    engine::Label* Label();

    engine::Ref<engine::Label> _label{};
};

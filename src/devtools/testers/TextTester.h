#pragma once
#include "engine/core/Component.h"

#include <string>

namespace engine {
class Label;
}

// Shows how a text of a story breaks into lines, with and without its markup.
class TextTester : public engine::Component {
  public:
    engine::Ref<engine::Label> TextOriginal{}, TextNoMarkup{};
    int32_t MaxLineLength = 0, FirstSplitMinSize = 0, LastSplitMinSize = 0;  // in characters
    std::string Text{};                                                      // may change at any time

    void Write(const std::string& text) { Text = text; }
    void TestTextBox(const std::string& text);  // as a text box of a battle shows it

    void OnFrame() override;

  private:
    std::string Broken(const std::string& text) const;

    std::string _lastText{};
};

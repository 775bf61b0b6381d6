#pragma once
#include "engine/sound/Sound.h"
#include "gui/elements/GUIElement.h"
#include "screens/battle/story/TextBox.h"

#include <cstdint>
#include <glm/vec3.hpp>
#include <memory>
#include <string>
#include <vector>

// Texts of the story without a speaker: boxes one below the other, slightly askew. Each box takes the next
// value of every table below.
class TextBoxAnchor : public GUIElement {
  public:
    static engine::Ref<TextBoxAnchor> Instance;

    std::vector<glm::vec3> Rotations{{0, 0, -0.23F}, {0, 0, 0.77F}, {0, 0, 0.94F}, {0, 0, -0.3F}};
    std::vector<int32_t> Offsets{0, -60, -15, 20};               // left margins
    std::vector<int32_t> FlipHoriz{1, 0, 0}, FlipVert{1, 1, 0};  // 1: mirrored
    engine::Ref<TextBox> TextBoxTemplate{};
    int32_t MaxLineLength = 0, FirstSplitMinSize = 0, LastSplitMinSize = 0;  // in characters
    std::shared_ptr<engine::Sound> ShowSound{};

    void AddTextBox(const std::string& text);
    void Clear();

    void DoAwake() override;

  private:
    std::string InLines(const std::string& text) const;
    void Lay(TextBox& box) const;

    int32_t _count = 0;
};

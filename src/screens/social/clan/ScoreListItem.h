#pragma once
#include "engine/core/Component.h"
#include "engine/core/Object.h"

#include <cstdint>
#include <string>

namespace engine {
class Label;
class Slider;
}  // namespace engine

// A row with a player's name, his score, and a bar that is full for the best score.
class ScoreListItem : public engine::Component {
  public:
    engine::Ref<engine::Label> LabelName{}, LabelScore{};
    engine::Ref<engine::Slider> ScoreSlider{};

    void Show(const std::string& name, int32_t score, int32_t highest);
};

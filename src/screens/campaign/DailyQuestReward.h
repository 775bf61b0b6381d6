#pragma once
#include "engine/core/Color.h"
#include "engine/core/Component.h"
#include "engine/core/Object.h"

namespace engine {
class Button;
class Image;
class Label;
}  // namespace engine

// One of the days in a row on which the player has done all quests. Its button can't be pressed: the colour
// tells how far he is.
class DailyQuestReward : public engine::Component {
  public:
    engine::Ref<engine::Button> Button{};
    engine::Ref<engine::Label> Title{}, RewardCount{};
    engine::Ref<engine::Image> Glow{};
    engine::Color ColorDone{}, ColorActive{}, ColorInactive{};

    void RefreshColor(int index, int dailystreak);
};

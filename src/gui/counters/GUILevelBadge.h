#pragma once
#include "engine/core/Component.h"

#include <string>
#include <vector>

namespace engine {
class Image;
class Label;
}  // namespace engine

// A hero's level, the three stars of his renown, and his portrait.
class GUILevelBadge : public engine::Component {
  public:
    engine::Ref<engine::Label> LabelHeroLevel{};
    std::vector<engine::Ref<engine::Image>> RenownStars{};
    engine::Ref<engine::Image> Portrait{};

    void Set(int level, int renown);  // values below 0 change nothing
    void SetPortrait(const std::string& portrait);
    void ShowRank(bool show);  // false for a unit without level and renown
};

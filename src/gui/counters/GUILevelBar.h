#pragma once
#include "engine/core/Component.h"
#include "engine/data/EnumNames.h"

#include <functional>

namespace engine {
class Label;
class Slider;
}  // namespace engine
class GUILevelBadge;

// A bar that shows how far a hero is from his next level, by experience or by renown.
class GUILevelBar : public engine::Component {
  public:
    enum class XPType { XP, Renown };

    XPType Type = XPType::XP;
    engine::Ref<GUILevelBadge> LevelBadge{};
    engine::Ref<engine::Label> CounterLevel{};
    engine::Ref<engine::Slider> SliderXP{};
    engine::Ref<engine::Label> CounterXP{};

    void SetXP(int xp);
    // Calls `levelUp` at each new level (once, if a frame passes several), and then `finished`.
    void Count(int valueStart, int valueEnd, std::function<void()> finished,
               std::function<void(int level)> levelUp);
    void StopAndSetXP(int xp);  // ends a count without calling `finished`

    void OnFrame() override;

  private:
    void UpdateLevel(int xp);
    void UpdateXP(int xp);

    int _floor = -1, _ceil = -1, _level = -1;
    float _countDuration = 0, _countTimer = 0;
    int _countStart = 0, _countEnd = 0;
    std::function<void()> _countDone{};
    std::function<void(int)> _countLevelUp{};
};
ENUM_NAMES(GUILevelBar::XPType, XP, Renown)

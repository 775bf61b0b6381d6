/*
 * Turns a total of points into a level, a text and a bar. SetXP keeps the bounds of the current
 * tier and searches the tiers again when the total leaves them. Count only stores its range and
 * callbacks; OnFrame then sends totals in between through UpdateXP, which draws them with SetXP
 * and reports a higher level.
 */
#include "gui/counters/GUILevelBar.h"

#include "engine/authored/Registry.h"
#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/core/Object.h"
#include "engine/ui/Control.h"
#include "engine/ui/Label.h"
#include "foundation/text/Util.h"
#include "gui/counters/GUILevelBadge.h"
#include "state/hub/GameManager.h"
#include "state/rules/ServerRules.h"

#include <glm/common.hpp>

AUTHORED(GUILevelBar, Component, Type, LevelBadge, CounterLevel, SliderXP, CounterXP);

namespace {

// A change of up to ShortCount points takes the short time, a larger one the long time.
constexpr float CountTime = 2, ShortCountTime = 0.5F;
constexpr int ShortCount = 9;

}  // namespace

void GUILevelBar::UpdateLevel(int xp) {
    const ServerRules* rules = Quillvane::GameManager::Rules();
    if (!rules) return;
    const auto& tiers = Type == XPType::XP ? rules->LevelXPTiers : rules->RenownXPTiers;
    // The tiers must ascend, as the search stops at the first one not reached. With tiers 0, 100
    // and 250, a total of 120 gives floor 100, ceiling 250 and level 2, or 1 for renown, which
    // starts at 0. On the last tier the ceiling equals the floor, which marks the maximum.
    for (size_t i = 0; i < tiers.size() && xp >= tiers[i]; ++i) {
        _floor = tiers[i];
        _ceil = i + 1 < tiers.size() ? tiers[i + 1] : tiers[i];
        _level = static_cast<int>(i) + (Type == XPType::XP ? 1 : 0);
    }
    if (CounterLevel) CounterLevel->SetText(std::to_string(_level));
    // A -1 tells the badge to leave that half alone, so a renown bar doesn't touch the level.
    if (LevelBadge) LevelBadge->Set(Type == XPType::XP ? _level : -1, Type == XPType::XP ? -1 : _level);
}

void GUILevelBar::SetXP(int xp) {
    if (xp < _floor || xp >= _ceil) UpdateLevel(xp);
    if (_floor == _ceil) {
        CounterXP->SetText("Max");
        SliderXP->SetValue(1);
        return;
    }
    // Only the points within the tier are shown: 175 between 100 and 250 is 75 of 150, and the bar
    // stands at 0.1 + 0.9 * 0.5 = 0.55.
    const int done = xp - _floor, range = _ceil - _floor;
    CounterXP->SetText(Util::ToGUI(done) + " / " + Util::ToGUI(range));
    // The bar is never less than a tenth full, so that it can be seen at the start of a level.
    SliderXP->SetValue(glm::mix(0.1F, 1.0F, static_cast<float>(done) / static_cast<float>(range)));
}

void GUILevelBar::UpdateXP(int xp) {
    const int before = _level;
    SetXP(xp);
    // The highest number that is not yet a real level. It keeps the first fill of a new bar from
    // being reported as a level gained.
    const int unknown = Type == XPType::XP ? 0 : -1;
    if (before <= unknown || _level <= before) return;
    engine::LogInfo("COUNTER LEVELUP " + Host().Name());
    if (const auto levelUp = _countLevelUp) levelUp(_level);  // a copy: the callback may start another count
}

void GUILevelBar::Count(int valueStart, int valueEnd, std::function<void()> finished,
                        std::function<void(int)> levelUp) {
    // A new count replaces a running one, whose `finished` is then never called.
    _countStart = valueStart;
    _countEnd = valueEnd;
    _countDone = std::move(finished);
    _countLevelUp = std::move(levelUp);
    _countTimer = _countDuration = std::abs(valueEnd - valueStart) <= ShortCount ? ShortCountTime : CountTime;
}

void GUILevelBar::StopAndSetXP(int xp) {
    _countTimer = 0;
    _countDone = {};  // else OnFrame would call `finished` after a `levelUp` that calls StopAndSetXP
    SetXP(xp);
}

void GUILevelBar::OnFrame() {
    if (_countTimer <= 0) return;
    _countTimer = std::max(_countTimer - engine::Clock::Delta(), 0.0F);
    // Runs from 0 to 1. The timer is clamped at 0, so the last frame gives exactly 1 and the count
    // ends on _countEnd.
    const double part = 1 - static_cast<double>(_countTimer) / _countDuration;
    UpdateXP(static_cast<int>(_countStart + (static_cast<double>(_countEnd) - _countStart) * part));
    // The timer is tested again because `levelUp` may have started another count. The callback is
    // cleared before it runs, so it may itself call Count.
    if (_countTimer <= 0 && _countDone) std::exchange(_countDone, {})();
}

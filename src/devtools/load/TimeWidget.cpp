#include "devtools/load/TimeWidget.h"

#include "engine/authored/Registry.h"
#include "engine/core/Clock.h"
#include "engine/core/Object.h"
#include "engine/ui/Label.h"

#include <fmt/format.h>

AUTHORED(TimeWidget, Component, Interval);

void TimeWidget::OnFrame() {
    _passed += engine::Clock::Delta();
    if (_passed < Interval) return;
    Host().Get<engine::Label>()->SetText(fmt::format("{:.3f} / sec", static_cast<float>(_count) / Interval));
    _count = 0;
    _passed = 0;
}

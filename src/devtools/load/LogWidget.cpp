#include "devtools/load/LogWidget.h"

#include "engine/authored/Registry.h"
#include "engine/core/Clock.h"
#include "engine/core/Object.h"
#include "engine/ui/Label.h"

#include <fmt/format.h>

AUTHORED(LogWidget, Component, MaxLines);

void LogWidget::AddLine(const std::string& line) {
    constexpr int64_t Minute = 60, Hour = 60 * Minute, Day = 24 * Hour;
    const int64_t now = engine::Clock::LocalNow() / engine::Clock::TicksPerSecond % Day;
    _lines.push_back(
        fmt::format("[{:02}:{:02}:{:02}] {}", now / Hour, now % Hour / Minute, now % Minute, line));
    while (static_cast<int32_t>(_lines.size()) > MaxLines) _lines.pop_front();
    Host().Get<engine::Label>()->SetText(fmt::format("{}", fmt::join(_lines, "\n")));
}

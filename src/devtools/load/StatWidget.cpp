#include "devtools/load/StatWidget.h"

#include "engine/authored/Registry.h"
#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/core/Object.h"
#include "engine/ui/Label.h"

#include <fmt/format.h>

#include <algorithm>
#include <numeric>

AUTHORED(StatWidget, Component, UpdateInterval, RecordSize);

void StatWidget::OnCreated() {
    _size = static_cast<size_t>(std::max(RecordSize, 1));
    _untilUpdate = UpdateInterval;
}

void StatWidget::AddRecord(float value) {
    if (_next >= _size) {
        engine::LogInfo("RESET STAT INDEX");
        _next = 0;
    }
    engine::LogInfo("STAT: " + std::to_string(_next));
    if (_next < _records.size())
        _records[_next] = value;
    else
        _records.push_back(value);
    ++_next;
}

void StatWidget::OnFrame() {
    _untilUpdate -= engine::Clock::Delta();
    if (_untilUpdate >= 0) return;
    _untilUpdate = UpdateInterval;
    if (_records.empty()) return;
    const float sum = std::accumulate(_records.begin(), _records.end(), 0.F);
    Host().Get<engine::Label>()->SetText(fmt::format("{:.3f}", sum / static_cast<float>(_records.size())));
}

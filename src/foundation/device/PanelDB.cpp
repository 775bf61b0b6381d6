/*
 * Collects time-stamped lines by channel in memory and passes each on to the ordinary log. The
 * switch is read from the preferences at first use and then cached, so a changed preference has no
 * effect until RefreshLogging reads it again and tells the listeners.
 */
#include "foundation/device/PanelDB.h"

#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "foundation/device/VQPlayerPrefs.h"

#include <fmt/format.h>

#include <optional>

namespace {

// std::less<> lets Lines search by string_view without building a string.
std::map<std::string, std::vector<std::string>, std::less<>> channels;
std::optional<bool> logging;  // empty until the preferences have been read

bool ReadSwitches() {
    return VQPlayerPrefs::GetInt("y86_IRTo") == 1 || VQPlayerPrefs::GetInt("optDebugLog") == 1;
}

std::string TimeOfDay() {
    // Seconds since local midnight: 3725 is shown as 01:02:05.
    const int64_t seconds = engine::Clock::LocalNow() / engine::Clock::TicksPerSecond % 86400;
    return fmt::format("{:02}:{:02}:{:02}", seconds / 3600, seconds / 60 % 60, seconds % 60);
}

}  // namespace

void PanelDB::RefreshLogging() {
    logging = ReadSwitches();
    // Raised after the update, so listeners that call IsLogging get the new state.
    LoggingRefreshed().Raise();
}

engine::Event<>& PanelDB::LoggingRefreshed() {
    static engine::Event<> refreshed;
    return refreshed;
}

bool PanelDB::IsLogging() {
    if (!logging) logging = ReadSwitches();
    return *logging;
}

void PanelDB::AddLine(std::string_view cat, std::string_view line) {
    if (!IsLogging()) return;
    channels[std::string(cat)].push_back("[" + TimeOfDay() + "] " + std::string(line));
    engine::LogInfo("DB-" + std::string(cat) + ": " + std::string(line));
}

std::vector<std::string> PanelDB::Channels() {
    std::vector<std::string> names;
    names.reserve(channels.size());
    for (const auto& [name, lines] : channels) names.push_back(name);
    return names;
}

const std::vector<std::string>& PanelDB::Lines(std::string_view cat) {
    static const std::vector<std::string> none;
    const auto found = channels.find(cat);
    // An unknown channel gives a shared empty list and isn't created by the question.
    return found == channels.end() ? none : found->second;
}

#include "battle/scene/BattleLog.h"

#include "battle/board/LogAction.h"
#include "engine/data/Preferences.h"
#include "foundation/text/Util.h"
#include "net/session/VaneNetwork.h"
#include "state/battles/ServerGame.h"

#include <fmt/format.h>
#include <fmt/ranges.h>

#include <utility>

namespace {

constexpr size_t MostLines = 150;

}  // namespace

void BattleLog::LogAction(const ::LogAction& entry) {
    if (_replayed) return _replayed->push_back(entry.ToLogString());
    _lines.push_back(entry.ToLogString());
    while (_lines.size() > MostLines) _lines.pop_front();
}

std::string BattleLog::GetLog() const { return fmt::format("{}", fmt::join(_lines, "\n")); }

std::string BattleLog::Key(std::string_view what, const ServerGame& battle) {
    return fmt::format("{}{}{}", what, battle.Type, VaneNetwork::GetUserID());
}

void BattleLog::Restore(const ServerGame& battle) {
    const engine::Preferences& preferences = engine::DevicePreferences();
    _lines.clear();
    _replayed.reset();
    if (preferences.GetInt(Key("gameLogID", battle)) != battle.GameID) return;
    const std::string log = preferences.GetString(Key("gameLog", battle));
    if (log.empty()) return;
    for (const std::string_view line : Util::Split(log, '\n')) _lines.emplace_back(line);
    _replayed.emplace();
}

// Adds the lines of the replay that come after the end of the stored log: the player has not seen them yet.
void BattleLog::EndReplay() {
    const auto replayed = std::exchange(_replayed, std::nullopt).value_or(std::vector<std::string>());
    const std::string known = "\n" + GetLog();
    auto news = replayed.end();
    while (news != replayed.begin() &&
           !known.ends_with(fmt::format("\n{}", fmt::join(replayed.begin(), news, "\n"))))
        --news;
    _lines.insert(_lines.end(), news, replayed.end());
    while (_lines.size() > MostLines) _lines.pop_front();
}

void BattleLog::Store(const ServerGame& battle) const {
    engine::Preferences& preferences = engine::DevicePreferences();
    preferences.SetInt(Key("gameLogID", battle), battle.GameID);
    preferences.SetString(Key("gameLog", battle), GetLog());
    preferences.Save();
}

#pragma once
#include <deque>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

class LogAction;
class ServerGame;

// What has happened in the battle, as the player can read it. It stays on the device, as no server tells it
// again.
class BattleLog {
  public:
    void LogAction(const ::LogAction& entry);
    std::string GetLog() const;

    void Clear() { _lines.clear(); }
    void Restore(const ServerGame& battle);  // of the same battle, if it was the last one of its type
    void EndReplay();
    void Store(const ServerGame& battle) const;

  private:
    static std::string Key(std::string_view what, const ServerGame& battle);

    std::deque<std::string> _lines{};
    std::optional<std::vector<std::string>> _replayed{};  // while what has happened before plays again
};

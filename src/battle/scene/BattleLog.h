#pragma once
#include <deque>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

class LogAction;
class ServerGame;

// What has happened in the battle, in lines for the player to read. The log is stored on the device, since
// the server does not send it again.
class BattleLog {
  public:
    void LogAction(const ::LogAction& entry);
    std::string GetLog() const;

    void Clear() { _lines.clear(); }
    void Restore(const ServerGame& battle);  // reads the stored log, if it is of this battle
    void EndReplay();
    void Store(const ServerGame& battle) const;

  private:
    static std::string Key(std::string_view what, const ServerGame& battle);

    std::deque<std::string> _lines{};
    std::optional<std::vector<std::string>> _replayed{};  // the lines of past turns, while they play again
};

#pragma once
#include "battle/board/LogAction.h"
#include "foundation/records/JSONSerializable.h"

#include <string>
#include <utility>
#include <vector>

class GameHero;
class ServerCard;

// A line of the battle log, and functions that format the names in such lines.
class LogLine : public LogAction {
  public:
    explicit LogLine(std::string text) : _text(std::move(text)) {}
    std::string ToLogString() const override { return _text; }
    static void Write(std::string text);  // does nothing without a board

    static std::string HeroName(const GameHero* hero);  // green for the player's own heroes
    static std::string Bright(const std::string& names);
    static std::vector<std::string> Names(const RecordList<ServerCard>& cards);

  private:
    std::string _text;
};

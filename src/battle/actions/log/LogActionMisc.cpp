#include "battle/actions/log/LogActionMisc.h"

#include "battle/actions/log/LogLine.h"
#include "battle/board/BattleBoard.h"
#include "foundation/text/Util.h"

#include <fmt/format.h>

namespace {

// Writes the hero's name between both texts.
void WriteOf(int32_t heroID, const std::string& before, const std::string& after) {
    if (const GameHero* hero = BattleBoard::Instance().GetHero(heroID))
        LogLine::Write(before + LogLine::HeroName(hero) + after);
}

}  // namespace

void LogActionMisc::RecordNewTurn(bool enemy) { LogLine::Write(enemy ? "\nENEMY TURN" : "\nYOUR TURN"); }

void LogActionMisc::RecordDamage(int32_t heroID, int32_t damage) {
    WriteOf(heroID, "", fmt::format(" takes <b><#FF0000>{} damage!</color></b>", damage));
}

void LogActionMisc::RecordKill(int32_t heroID) { WriteOf(heroID, "", " was KILLED!"); }

void LogActionMisc::RecordExpire(int32_t heroID, const std::vector<std::string>& cardNames) {
    WriteOf(heroID, LogLine::Bright(fmt::format("{}", fmt::join(cardNames, ", "))) + " expired on ", ".");
}

void LogActionMisc::RecordRuleMessage(const std::string& message) {
    std::string text = Util::StripTags(message);
    if (!text.empty() && std::string_view(".!?").find(text.back()) == std::string_view::npos) text += '.';
    LogLine::Write("<#ff0000>" + text + "</color>");
}

/*
 * Turns message times and texts written by players into strings for the game's labels. Names and
 * texts both pass through Util::Foreign before they are shown. ShownText splits a text at its line
 * breaks and lets ShownLine choose the side on which each piece begins.
 */
#include "screens/social/chat/ShownMessage.h"

#include "engine/data/Unicode.h"
#include "engine/text/TextRules.h"
#include "foundation/text/Util.h"

#include <fmt/format.h>

#include <chrono>

namespace {

// Each line is aligned by its own script: Arabic and Hebrew begin at the right.
std::string ShownLine(std::string_view text) {
    constexpr const char* FromTheRight = "\u200F";
    // The first paragraph decides, also when the piece still contains line breaks. An empty text
    // has no paragraph and gets no mark.
    const std::vector<uint8_t> own = engine::FindDirections(engine::ToCharacters(text)).Paragraphs;
    return (own.empty() || own.front() == 0 ? "" : FromTheRight) + Util::Foreign(text);
}

}  // namespace

std::string MessageTime(engine::Clock::Ticks local) {
    constexpr engine::Clock::Ticks Day = 24 * 60 * 60 * engine::Clock::TicksPerSecond;
    const std::string time = engine::Clock::ShortTime(local);
    // Compares calendar days, not 24 hours: at 00:01, a message from 23:59 already shows its date.
    if (local / Day == engine::Clock::LocalNow() / Day) return time;
    // Moves the day count to the one that sys_days uses, from 1 January 1970: day 59 gives
    // "01/03".
    const std::chrono::sys_days day{std::chrono::days(local / Day - engine::Clock::UnixEpoch / Day)};
    const std::chrono::year_month_day date(day);
    // The year is shown only for messages that are at least a year old.
    const bool isOld = engine::Clock::LocalNow() - local >= 365 * Day;
    const std::string year = isOld ? "/" + std::to_string(static_cast<int>(date.year())) : "";
    return fmt::format("{:02}/{:02}{} {}", static_cast<unsigned>(date.day()),
                       static_cast<unsigned>(date.month()), year, time);
}

std::string ShownName(const std::string& name) {
    constexpr size_t Longest = 32;  // characters
    const std::string begin = engine::Substring(name, 0, Longest);
    return Util::Foreign(begin.size() < name.size() ? begin + "..." : name);
}

std::string ShownText(std::string_view text, int lines) {
    std::string result;
    // With `lines` = 2, "a\nb\nc" gives "a", then "b\nc" as the last piece.
    for (; lines > 1; --lines) {
        const size_t end = text.find('\n');
        if (end == std::string_view::npos) break;
        result += ShownLine(text.substr(0, end)) + "\n";
        text.remove_prefix(end + 1);
    }
    return result + ShownLine(text);
}

/*
 * Formats numbers, dates and durations, and takes apart or cleans up texts. The functions keep no
 * state between calls apart from patterns that are built once. Conversions between dates and
 * seconds clamp to the range of their result instead of overflowing, and the duration texts are
 * all put together from PrintTimeUnit. Trimmed and Split return views into the caller's text,
 * which must outlive them; GetLines builds on both but returns copies.
 */
#include "foundation/text/Util.h"

#include "engine/core/Log.h"
#include "engine/core/Numbers.h"
#include "engine/data/Digest.h"
#include "engine/data/Unicode.h"
#include "engine/text/TextRules.h"

#include <langinfo.h>

#include <array>
#include <clocale>
#include <cmath>
#include <ctime>
#include <limits>

namespace {

using engine::Clock::Ticks;
using engine::Clock::TicksPerSecond;

constexpr int64_t Minute = 60, Hour = 3600, Day = 86400;

// The range from tab to carriage return also covers line feed, vertical tab and form feed. The
// result is a view into `text`.
std::string_view Trimmed(std::string_view text) {
    const auto isSpace = [](char c) { return c == ' ' || (c >= '\t' && c <= '\r'); };
    while (!text.empty() && isSpace(text.front())) text.remove_prefix(1);
    while (!text.empty() && isSpace(text.back())) text.remove_suffix(1);
    return text;
}

}  // namespace

namespace Util {

std::string ToGUI(int32_t number) {
    // The least int32_t has no positive counterpart in 32 bits, so the absolute value is taken in
    // 64.
    std::string digits = std::to_string(std::abs(static_cast<int64_t>(number)));
    // Works from the right, so that a dot does not shift the places still to come. For 1234567,
    // `place` goes from 7 to 4 and then to 1, which gives 1.234.567. With 123456 it stops at 3, so
    // no dot lands in front.
    for (size_t place = digits.size(); place > 3;) digits.insert(place -= 3, ".");
    return number < 0 ? "-" + digits : digits;
}

std::string ToModifier(int32_t number) { return (number < 0 ? "" : "+") + std::to_string(number); }

int32_t ToInt(std::string_view text) {
    if (text.empty()) return 0;
    std::string_view digits = Trimmed(text);
    // Drops one plus sign. It stays in "+-5", which would otherwise turn into "-5" and pass as a
    // number.
    if (digits.starts_with('+') && digits.size() > 1 && digits[1] != '-') digits.remove_prefix(1);
    const auto number = engine::ParseNumber<int32_t>(digits);
    if (!number) engine::Fail("\"" + std::string(text) + "\" is no whole number");
    return *number;
}

std::vector<std::string_view> Split(std::string_view text, char separator) {
    std::vector<std::string_view> parts;
    // There is one part more than there are separators, so the list does not grow again. An empty
    // text gives one empty part.
    parts.reserve(1 + static_cast<size_t>(std::ranges::count(text, separator)));
    for (size_t start = 0;;) {
        const size_t end = text.find(separator, start);
        // Without a further separator, `end` is npos; the length is then larger than the rest, and
        // substr cuts it off at the end of the text.
        parts.push_back(text.substr(start, end - start));
        if (end == std::string_view::npos) return parts;
        start = end + 1;
    }
}

void ProcessCSVPairs(std::string_view text,
                     const std::function<void(std::string_view, std::string_view)>& callback) {
    if (text.empty()) return;
    // Reads the pairs in place, without a list: each card has such a text.
    for (size_t start = 0; start <= text.size();) {
        const size_t end = std::min(text.find(';', start), text.size());
        const std::string_view piece = text.substr(start, end - start);
        const size_t sign = piece.find('=');
        // A piece counts as a pair only with exactly one "=". Both "b" and "b=1=2" call back with
        // (b, 0).
        const bool isPair =
            sign != std::string_view::npos && piece.find('=', sign + 1) == std::string_view::npos;
        callback(piece.substr(0, sign), isPair ? piece.substr(sign + 1) : "0");
        start = end + 1;
    }
}

// ---- time -------------------------------------------------------------------------------------------------

int32_t GetEpoch() { return ToEpoch(engine::Clock::UtcNow()); }

Ticks AddSeconds(Ticks date, double seconds) {
    // The sum in floating point only serves to test the range. It also catches infinity and NaN,
    // which must not reach llround.
    const double sum = static_cast<double>(date) + seconds * static_cast<double>(TicksPerSecond);
    if (std::isnan(sum) || sum <= static_cast<double>(engine::Clock::MinDate)) return engine::Clock::MinDate;
    if (sum >= static_cast<double>(engine::Clock::MaxDate)) return engine::Clock::MaxDate;
    // Adds in whole ticks, as a double can't hold every large tick count exactly.
    return date + std::llround(seconds * static_cast<double>(TicksPerSecond));
}

Ticks FromEpoch(int64_t seconds) {
    return AddSeconds(engine::Clock::UnixEpoch, static_cast<double>(seconds));
}

int32_t ToEpoch(Ticks date) {
    constexpr int64_t Least = std::numeric_limits<int32_t>::min(), Most = std::numeric_limits<int32_t>::max();
    // The division cuts towards zero: half a second before 1970 gives 0, like half a second after
    // it.
    return static_cast<int32_t>(std::clamp((date - engine::Clock::UnixEpoch) / TicksPerSecond, Least, Most));
}

std::string ShortDate(Ticks date) {
    // Passes through ToEpoch, so dates outside its range show as the first or last day it can
    // give. The day is that of UTC, not of the device's time zone.
    const std::time_t seconds = ToEpoch(date);
    std::tm parts{};
    gmtime_r(&seconds, &parts);
    // The empty name takes the locale from the environment. The result can be null, which leads to
    // the fixed format below.
    const locale_t device = newlocale(LC_TIME_MASK, "", nullptr);
    // A device without a country has this format, which does not show whether the day or the month comes
    // first.
    const bool isKnown = device && std::string_view(nl_langinfo_l(D_FMT, device)) != "%m/%d/%y";
    std::array<char, 64> text{};
    const size_t length = isKnown ? strftime_l(text.data(), text.size(), "%x", &parts, device)
                                  : std::strftime(text.data(), text.size(), "%Y-%m-%d", &parts);
    // The locale must live until strftime_l has used it.
    if (device) freelocale(device);
    return {text.data(), length};
}

std::string PrintTimeUnit(int64_t value, std::string_view unit, TimeStringUnit style) {
    switch (style) {
        case TimeStringUnit::None:
            // Writes the minus sign by itself because the width of 2 would count it: -5 gives
            // "-05" and not "-5".
            return value < 0 ? fmt::format("-{:02}", -value) : fmt::format("{:02}", value);
        case TimeStringUnit::Short:
            return fmt::format("{}{}", value, unit.substr(0, 1));
        case TimeStringUnit::Medium:
            // A shortened unit gets no plural. A unit of three letters has nothing to cut and
            // takes the long form: "2 days".
            if (unit.size() >= 4) return fmt::format("{} {}", value, unit.substr(0, 3));
            [[fallthrough]];
        case TimeStringUnit::Long:
            return fmt::format("{} {}{}", value, unit, value == 1 ? "" : "s");
    }
    return {};
}

// Goes from days down to seconds and takes each written part off the rest. Once a part is written,
// smaller ones appear even if they are zero, until `partsToShow` is reached. In the long style
// with two parts, 3725 gives 1 hour, leaves 125, gives 2 minutes and stops before the 5 seconds.
// Zero seconds give an empty text, except in the style None.
std::string SecondsToString(int64_t seconds, int partsToShow, std::string_view separator,
                            TimeStringUnit style) {
    std::string text;
    int count = 0;
    const auto write = [&](int64_t value, std::string_view unit) {
        if (count > 0) text += separator;
        text += PrintTimeUnit(value, unit, style);
        ++count;
    };
    if (const int64_t days = seconds / Day; days >= 1) {
        write(days, "day");
        seconds -= days * Day;
    }
    if (const int64_t hours = seconds / Hour; count < partsToShow && (hours >= 1 || count > 0)) {
        write(hours, "hour");
        seconds -= hours * Hour;
    }
    const int64_t minutes = seconds / Minute;
    // The style None writes the minutes in any case, so that 5 seconds with two parts and ":" read
    // "00:05".
    if (style == TimeStringUnit::None || (count < partsToShow && (minutes > 0 || count > 0))) {
        write(minutes, "minute");
        seconds -= minutes * Minute;
    }
    // The long style leaves out the seconds from 10 minutes on: 630 seconds give "10 minutes".
    if ((style != TimeStringUnit::Long || minutes <= 9) && count < partsToShow &&
        (seconds >= 1 || count >= 1))
        write(seconds, "second");
    return text;
}

std::string SecondsToString(float seconds, int partsToShow, std::string_view separator,
                            TimeStringUnit style) {
    // A timer without an end gives infinity.
    const double whole = std::clamp(std::ceil(static_cast<double>(seconds)), -9e15, 9e15);
    return SecondsToString(std::isnan(whole) ? 0 : static_cast<int64_t>(whole), partsToShow, separator,
                           style);
}

std::string SecondsToCrudeString(float seconds) {
    int64_t left =
        std::isnan(seconds) ? 0 : static_cast<int64_t>(std::clamp(static_cast<double>(seconds), -9e15, 9e15));
    // Exactly 25 hours still read "25 hours". 100000 seconds are above that and give "1 day, 3
    // hours".
    if (left > 25 * Hour) {
        const int64_t days = left / Day;
        return PrintTimeUnit(days, "day", TimeStringUnit::Long) + ", " +
               PrintTimeUnit((left - days * Day) / Hour, "hour", TimeStringUnit::Long);
    }
    // Below 6 hours, rounds up to full five minutes: 58 minutes become an hour.
    constexpr int64_t Step = 5 * Minute, LastWithMinutes = 6 * Hour;
    // Adding one less than a step before the whole division rounds up: 180 seconds become 479 /
    // 300 = 1 step, or 5 minutes. Negative times count as 0.
    if (left < LastWithMinutes) left = (std::max<int64_t>(left, 0) + Step - 1) / Step * Step;
    const int64_t hours = left / Hour;
    std::string text;
    if (hours > 0) text = PrintTimeUnit(hours, "hour", TimeStringUnit::Long);
    // Tests the rounded time: 5 hours 58 minutes have become 6 hours by now and get no minutes.
    if (left < LastWithMinutes)
        text += (hours >= 1 ? ", " : "") +
                PrintTimeUnit((left - hours * Hour) / Minute, "minute", TimeStringUnit::Medium);
    return text;
}

// ---- texts ------------------------------------------------------------------------------------------------

std::string Md5Sum(std::string_view text) { return engine::Md5Hex(text); }

// The draw leaves out `total` itself. With a total of 100 it gives 0 to 99, so a chance of 25
// covers 0 to 24, and 0 never succeeds.
bool RandomChance(int chance, int total) { return engine::Random::Int(0, total) < chance; }

std::string ToRichText(std::string_view text, std::string_view subSize) {
    static const engine::Pattern marks("<s>|</s>|\\\\n");
    const std::string open = "<size=-" + std::string(subSize) + ">";
    return marks.Replace(text, [&](const engine::PatternMatch& match) -> std::string {
        return match[0] == "<s>" ? open : match[0] == "</s>" ? "</size>" : "\n";
    });
}

std::string StripTags(std::string_view text) {
    static const engine::Pattern breaks("\r\n?|\n"), tags("<.*?>");
    // Line breaks go first, so a tag that spans two lines is on one line when the tags are
    // matched. A carriage return with its line feed gives one blank, not two.
    return tags.Replace(breaks.Replace(text, " "), "");
}

// Copies the text character by character between two invisible marks that isolate its writing
// direction from the words around it. Direction controls are dropped, control characters and line
// breaks become blanks, and each "<" is followed by a joiner. An empty text stays empty, without
// the marks, so a caller can still test for it.
std::string Foreign(std::string_view text) {
    constexpr char32_t Joiner = 0x2060, Isolate = 0x2068, EndOfIsolate = 0x2069;
    constexpr size_t MostMarks = 3;  // accents on one letter; more than 3, or the same one twice, are dropped
    if (text.empty()) return {};
    std::string result;
    engine::AppendCharacter(result, Isolate);
    for (std::u32string marks; !text.empty();) {
        const char32_t c = engine::TakeCharacter(text);
        // Direction controls inside the text must go: an end-of-isolate among them would close the
        // outer isolate too early.
        const bool turns = (c >= 0x202A && c <= 0x202E) || (c >= 0x2066 && c <= 0x2069);
        const bool breaks = c < 0x20 || (c >= 0x7F && c < 0xA0) || c == 0x2028 || c == 0x2029;
        if (turns) continue;
        // An invisible character between two marks does not begin a new letter.
        if (!engine::IsUnseen(c)) {
            const bool isMark = engine::JoinsPrevious(c, 0);
            if (!isMark) marks.clear();
            // `marks` holds the accents kept since the last visible letter, which is why a new
            // letter clears it.
            if (isMark && (marks.size() == MostMarks || marks.find(c) != marks.npos)) continue;
            if (isMark) marks += c;
        }
        engine::AppendCharacter(result, breaks ? U' ' : c);
        // The invisible joiner keeps "<" from beginning a tag.
        if (c == '<') engine::AppendCharacter(result, Joiner);
    }
    engine::AppendCharacter(result, EndOfIsolate);
    return result;
}

std::string ReplaceTokens(const engine::Pattern& pattern, std::string_view text,
                          const engine::OrderedMap<std::string, std::string>& values) {
    return pattern.Replace(text, [&](const engine::PatternMatch& match) {
        // The pattern needs a first group, which holds the key. A key without a value is an error
        // and is not left in the text.
        const std::string* value = values.Find(match[1]);
        engine::Check(value != nullptr, "There is no value for \"" + std::string(match[1]) + "\"");
        return *value;
    });
}

int ClosestMatchIndex(const engine::Pattern& pattern, std::string_view text, int pivotIndex) {
    int closest = -1;
    for (const engine::PatternMatch& match : pattern.FindAll(text)) {
        // The match starts at an offset in the encoded text, while `pivotIndex` counts characters,
        // so the text before the match is measured. If two matches are equally near, the earlier
        // one stays: 4 and 8 around 6 give 4.
        const int index = static_cast<int>(engine::TextLength(text.substr(0, match.Start())));
        if (closest < 0 || std::abs(index - pivotIndex) < std::abs(closest - pivotIndex)) closest = index;
    }
    return closest;
}

std::vector<std::string> GetLines(std::string_view text) {
    std::vector<std::string> lines;
    bool inComment = false;
    for (const std::string_view whole : Split(text, '\n')) {
        // Trimming also removes the carriage return that splitting at line feeds leaves behind.
        const std::string_view line = Trimmed(whole);
        if (inComment)
            inComment = !(line.size() >= 2 && line.ends_with("*/"));
        else if (line.starts_with("/*"))
            inComment = true;
        else if (!line.empty() && !line.starts_with('#') && !line.starts_with("//"))
            lines.emplace_back(line);
    }
    return lines;
}

void SetIfFilled(std::string& variable, std::string_view value) {
    if (!value.empty()) variable = value;
}

void AddWithSeparator(std::string& variable, std::string_view add, std::string_view separator) {
    if (!variable.empty()) variable += separator;
    variable += add;
}

}  // namespace Util

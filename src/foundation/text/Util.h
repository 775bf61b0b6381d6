#pragma once
#include "engine/core/Clock.h"
#include "engine/data/EnumNames.h"
#include "engine/data/OrderedMap.h"
#include "engine/data/Pattern.h"
#include "engine/data/Random.h"

#include <algorithm>
#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// Numbers, durations, small parsers and picks by chance. Texts for the interface carry the tags of the
// rich-text labels.
namespace Util {

// The form of one part of a duration: "05", "5m", "5 min", "5 minutes".
enum class TimeStringUnit { None = 0, Short = 1, Medium = 2, Long = 3 };
ENUM_NAMES(TimeStringUnit, None, Short, Medium, Long)

std::string ToGUI(int32_t number);       // 1.234.567
std::string ToModifier(int32_t number);  // +5, +0, -3
// Returns 0 for an empty text. Fails for any other text that is no whole number.
int32_t ToInt(std::string_view text);

// The enumeration value with this name, in any letter case, or with this number.
template <class Enum>
Enum String2Enum(std::string_view text, Enum fallback) {
    return text.empty() ? fallback : engine::EnumFromText(text, fallback);
}
// The enumeration value with exactly this name.
template <class Enum>
Enum ToEnum(std::string_view text, Enum fallback) {
    return engine::EnumFromName(text, fallback);
}

template <class Value, class Result>
Result ReturnByDifference(Value value, Value base, Result less, Result equal, Result greater) {
    return value < base ? less : value > base ? greater : equal;
}

// Calls back for each pair: for "a=1;b" with (a, 1) and (b, 0).
void ProcessCSVPairs(std::string_view text,
                     const std::function<void(std::string_view, std::string_view)>& callback);
std::vector<std::string_view> Split(std::string_view text, char separator);  // every part, empty ones too

// Converts dates to whole seconds since 1970, and back. ToEpoch gives the same number for all dates after
// January 2038. A date beyond the calendar becomes the calendar's first or last date, as a server may send
// any duration.
int32_t GetEpoch();
engine::Clock::Ticks FromEpoch(int64_t seconds);
int32_t ToEpoch(engine::Clock::Ticks date);
engine::Clock::Ticks AddSeconds(engine::Clock::Ticks date, double seconds);
std::string ShortDate(engine::Clock::Ticks date);  // as the device's country writes it, else "2026-12-24"

std::string PrintTimeUnit(int64_t value, std::string_view unit, TimeStringUnit style);
std::string SecondsToString(int64_t seconds, int partsToShow, std::string_view separator,
                            TimeStringUnit style);
std::string SecondsToString(float seconds, int partsToShow, std::string_view separator, TimeStringUnit style);
std::string SecondsToCrudeString(float seconds);

std::string Md5Sum(std::string_view text);

bool RandomChance(int chance, int total = 100);
template <class T>
T GetRandomItem(const std::vector<T>& list) {
    return list.empty() ? T()
                        : list[static_cast<size_t>(engine::Random::Int(0, static_cast<int>(list.size())))];
}
template <class T>
T RandomItem(const std::vector<T>& list) {
    return GetRandomItem(list);
}
template <class T>
std::vector<T> GetRandomItems(const std::vector<T>& list, int itemsToGet) {
    std::vector<T> items;
    std::vector<bool> taken(list.size());
    while (static_cast<int>(items.size()) < itemsToGet && items.size() < list.size()) {
        auto index = static_cast<size_t>(engine::Random::Int(0, static_cast<int>(list.size())));
        while (taken[index]) index = (index + 1) % list.size();
        taken[index] = true;
        items.push_back(list[index]);
    }
    return items;
}
// Moves every element but the first `ignoreFirst` to another place.
template <class T>
void Shuffle(std::vector<T>& list, int ignoreFirst = 0) {
    const int count = static_cast<int>(list.size());
    const int low = std::clamp(ignoreFirst, 0, count);
    for (int i = count - 1; i > low; --i)
        std::swap(list[static_cast<size_t>(i)], list[static_cast<size_t>(engine::Random::Int(low, i))]);
}

// Turns "<s>" and "</s>" into size tags, and a backslash with an "n" into a line break.
std::string ToRichText(std::string_view text, std::string_view subSize);
std::string StripTags(std::string_view text);  // keeps the text between tags; line breaks become blanks
// Makes a text by another player or a platform safe to put between our own tags and words: it can't change
// their look, order or lines. A label that shows only such a text has its markup switched off instead.
std::string Foreign(std::string_view text);
std::string ReplaceTokens(const engine::Pattern& pattern, std::string_view text,
                          const engine::OrderedMap<std::string, std::string>& values);
// Returns where the match nearest to `pivotIndex` starts, in characters; -1 without a match.
int ClosestMatchIndex(const engine::Pattern& pattern, std::string_view text, int pivotIndex);
std::vector<std::string> GetLines(std::string_view text);  // without comments and empty lines
void SetIfFilled(std::string& variable, std::string_view value);
// Appends `add`, after the separator unless the variable is empty.
void AddWithSeparator(std::string& variable, std::string_view add, std::string_view separator);

}  // namespace Util

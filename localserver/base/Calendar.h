#pragma once
#include <cstdint>

// When the game's days and weeks begin: the same moment for all that is renewed daily or weekly.
namespace Calendar {

inline constexpr std::int64_t Hour = 3600;
inline constexpr std::int64_t Dawn = 0 * Hour;  // when a day begins, in seconds after midnight (UTC)

// A length of time that repeats. Records of players hold the numbers of days and weeks.
struct Span {
    std::int64_t Length = 0;  // in seconds

    constexpr std::int64_t NumberAt(std::int64_t moment) const { return (moment - Dawn) / Length; }
    constexpr std::int64_t StartOf(std::int64_t number) const { return Dawn + number * Length; }
    constexpr std::int64_t Passed(std::int64_t now) const { return now - StartOf(NumberAt(now)); }
    constexpr std::int64_t Left(std::int64_t now) const { return Length - Passed(now); }
};
inline constexpr Span Day{24 * Hour};
inline constexpr Span Week{7 * Day.Length};

// Weekly pay covers at most 52 weeks at once: a clock that was wrong by years would bring too much.
inline constexpr std::int64_t MostWeeks = 52;

}  // namespace Calendar

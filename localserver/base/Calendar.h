#pragma once
#include <cstdint>

// When the days and weeks of the game begin. Whatever is renewed with them asks here, so that all of it is
// renewed at the same moment.
namespace Calendar {

inline constexpr std::int64_t Hour = 3600;
inline constexpr std::int64_t Dawn = 0 * Hour;  // after midnight (UTC)

// Spans of time follow each other; what is kept of a player names them by their numbers.
struct Span {
    std::int64_t Length = 0;  // in seconds

    constexpr std::int64_t NumberAt(std::int64_t moment) const { return (moment - Dawn) / Length; }
    constexpr std::int64_t StartOf(std::int64_t number) const { return Dawn + number * Length; }
    constexpr std::int64_t Passed(std::int64_t now) const { return now - StartOf(NumberAt(now)); }
    constexpr std::int64_t Left(std::int64_t now) const { return Length - Passed(now); }
};
inline constexpr Span Day{24 * Hour};
inline constexpr Span Week{7 * Day.Length};

// Whatever is paid for each week is paid for so many at once, at most. A clock that has stood in another year
// would pay for all the weeks since then.
inline constexpr std::int64_t MostWeeks = 52;

}  // namespace Calendar

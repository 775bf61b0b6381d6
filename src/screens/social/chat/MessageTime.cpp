/*
 * Formats a moment in local ticks, adding day and month unless it falls on today's date.
 */
#include "screens/social/chat/MessageTime.h"

#include <fmt/format.h>

#include <chrono>

std::string MessageTime(engine::Clock::Ticks local) {
    constexpr engine::Clock::Ticks Day = 24 * 60 * 60 * engine::Clock::TicksPerSecond;
    const std::string time = engine::Clock::ShortTime(local);
    if (local / Day == engine::Clock::LocalNow() / Day) return time;
    // Both quotients count whole days from tick 0, so their difference is the days since 1970 that
    // sys_days holds.
    const std::chrono::sys_days day{std::chrono::days(local / Day - engine::Clock::UnixEpoch / Day)};
    const std::chrono::year_month_day date(day);
    return fmt::format("{:02}/{:02} {}", static_cast<unsigned>(date.day()),
                       static_cast<unsigned>(date.month()), time);
}

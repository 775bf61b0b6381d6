#pragma once
#include "state/NewerKeys.h"

#include <cstdint>

// How often something was done on the last day on which it was done. Days are numbered as in Calendar.
struct DayCount {
    DayCount() = default;
    explicit DayCount(const Json& kept);
    Json Save() const;

    int On(std::int64_t day) const { return Day == day ? Number : 0; }
    void Add(std::int64_t day) {
        Number = On(day) + 1;
        Day = day;
    }

    std::int64_t Day = 0;
    int Number = 0;
    NewerKeys Newer{};
};

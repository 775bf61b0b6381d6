#pragma once
#include "state/NewerKeys.h"

#include <cstdint>

// How often something was done on the last day on which it was done. Days are numbered as in Calendar.
class DayCount {
  public:
    DayCount() = default;
    explicit DayCount(const Json& kept)
        : _day(kept["day"].Int()), _number(int(kept["n"].Int())), _newer(kept, {"day", "n"}) {}
    Json Save() const {
        Json kept = Json::Object();
        if (_number > 0) kept = {{"day", _day}, {"n", _number}};
        kept.Merge(_newer.Members);
        return kept;
    }

    int On(std::int64_t day) const { return _day == day ? _number : 0; }
    void Add(std::int64_t day) {
        _number = On(day) + 1;
        _day = day;
    }

  private:
    std::int64_t _day = 0;
    int _number = 0;
    NewerKeys _newer{};
};

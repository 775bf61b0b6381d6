/*
 * Stores the count with its day under short keys and reads both back through the same field list.
 */
#include "state/DayCount.h"

#include "state/Stored.h"

template <>
constexpr auto Stored::Fields<DayCount> = std::tuple(Field{"day", &DayCount::Day},
                                                     Field{"n", &DayCount::Number});

DayCount::DayCount(const Json& kept) { Stored::ReadFields(*this, kept); }

Json DayCount::Save() const { return Stored::WriteFields(*this); }

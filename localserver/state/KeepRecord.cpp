/*
 * Converts a keep and the times of its cards to and from stored JSON. One field list serves both
 * directions, so a new member has to be entered there to be kept.
 */
#include "state/KeepRecord.h"

#include "state/Stored.h"

template <>
constexpr auto Stored::Fields<CardTime> = std::tuple(Field{"spent", &CardTime::Spent},
                                                     Field{"each", &CardTime::Each},
                                                     Field{"since", &CardTime::Since},
                                                     Field{"paid", &CardTime::Paid});

// Keys can differ from member names: "level" holds the card of the battlefield. Renaming a member
// is harmless to stored data, but renaming a key is not.
template <>
constexpr auto Stored::Fields<KeepRecord> = std::tuple(Field{"level", &KeepRecord::Battlefield},
                                                       Field{"cards", &KeepRecord::Cards},
                                                       Field{"deck", &KeepRecord::Deck},
                                                       Field{"company", &KeepRecord::Company},
                                                       Field{"times", &KeepRecord::Times});

KeepRecord::KeepRecord(const Json& kept) { Stored::ReadFields(*this, kept); }

Json KeepRecord::Save() const { return Stored::WriteFields(*this); }

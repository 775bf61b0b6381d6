/*
 * Gives the keys under which a player's war data, with its gold aside and raid offer, is stored,
 * and lets `Stored` do the reading and writing. The lists come before the functions that use them,
 * as a specialization must be declared before its first use.
 */
#include "state/WarRecord.h"

#include "state/Stored.h"

template <>
constexpr auto Stored::Fields<GoldAside> = std::tuple(Field{"gold", &GoldAside::Gold},
                                                      Field{"until", &GoldAside::Until});

template <>
constexpr auto Stored::Fields<RaidOffer> = std::tuple(Field{"until", &RaidOffer::Until},
                                                      Field{"list", &RaidOffer::Stakes},
                                                      Field{"before", &RaidOffer::Before});

// Score, week and next raider are optional, so a score of 0 is stored, while an unset one leaves
// its key out.
template <>
constexpr auto Stored::Fields<WarRecord> =
    std::tuple(Field{"score", &WarRecord::Score}, Field{"stash", &WarRecord::Stash},
               Field{"attacks", &WarRecord::Attacks}, Field{"defences", &WarRecord::Defences},
               Field{"week", &WarRecord::Week}, Field{"told", &WarRecord::Told},
               Field{"reports", &WarRecord::Reports}, Field{"aside", &WarRecord::Aside},
               Field{"refills", &WarRecord::Refills}, Field{"next", &WarRecord::NextRaider},
               Field{"offer", &WarRecord::Offer}, Field{"turnedDown", &WarRecord::TurnedDown},
               Field{"beaten", &WarRecord::Beaten}, Field{"prize", &WarRecord::OlderPrize});

WarRecord::WarRecord(const Json& kept) { Stored::ReadFields(*this, kept); }

Json WarRecord::Save() const { return Stored::WriteFields(*this); }

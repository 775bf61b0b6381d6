#pragma once
#include "foundation/time/Timer.h"
#include "state/cards/ServerCard.h"

class ServerHero;

// The support card of a clan member's hero. Other members can add it to their team for a battle.
class ClanCard : public ServerCard {
  public:
    ClanCard(int32_t userID, const engine::Json& member, const engine::Json& card);
    ClanCard(int32_t userID, const ServerHero& hero, const engine::Json& card);

    // By the hero's level, the highest first; heroes of the same level are in random order. The result is
    // below 0 if `a` comes first.
    static int Sort(const ClanCard& a, const ClanCard& b);

    int32_t ClanUserID = 0;
    std::string ClanUsername{};
    int32_t ClanHeroID = 0;
    std::string ClanHeroName{};
    int32_t ClanHeroLevel = 0, ClanHeroRenown = 0;
    int32_t RndSort = 0;
    std::shared_ptr<Timer> Cooldown{};  // until the card can be used again; may be null
};

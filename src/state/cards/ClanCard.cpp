/*
 * Builds the card that a clan member's hero lends, either from the member's JSON or from a hero
 * object, and orders such cards for a list. Both constructors apply the same upgrade rule.
 */
#include "state/cards/ClanCard.h"

#include "engine/data/Random.h"
#include "state/cards/ServerHero.h"
#include "state/rules/ServerRules.h"
#include "state/upward/Records.h"

namespace {

// Without rules no card is upgraded on account of the hero's level.
bool LendsUpgradedCard(int32_t heroLevel) {
    const ServerRules* rules = Records::Rules();
    return rules && heroLevel >= rules->HeroClanUpgradeLevel;
}

}  // namespace

ClanCard::ClanCard(int32_t userID, const engine::Json& member, const engine::Json& card)
    : ServerCard(card),
      ClanUserID(userID),
      ClanUsername(member["un"].TextOr("")),
      ClanHeroID(member["h"].Int()),
      ClanHeroLevel(member["hl"].Int()),
      ClanHeroRenown(member["hr"].Int()),
      RndSort(engine::Random::Int(0, 10000)) {
    if (LendsUpgradedCard(ClanHeroLevel)) IsUpgrade = true;
    if (member.Has("rft")) Cooldown = std::make_shared<Timer>(member["rft"].Float());
}

ClanCard::ClanCard(int32_t userID, const ServerHero& hero, const engine::Json& card)
    : ServerCard(card),
      ClanUserID(userID),
      ClanHeroID(hero.HeroID),
      ClanHeroName(hero.NameShort),
      ClanHeroLevel(hero.Level),
      ClanHeroRenown(hero.Renown) {
    if (LendsUpgradedCard(ClanHeroLevel)) IsUpgrade = true;
    Image = hero.Model;
}

int ClanCard::Sort(const ClanCard& a, const ClanCard& b) {
    // Levels 10 and 7 give 7 - 10 = -3, so the first goes ahead. RndSort is drawn once per card,
    // which keeps repeated comparisons consistent.
    return a.ClanHeroLevel == b.ClanHeroLevel ? a.RndSort - b.RndSort : b.ClanHeroLevel - a.ClanHeroLevel;
}

/*
 * Turns the state of the player's heroes in a fight into experience, wounds and the entries of the
 * claim. The constructor copies their units once, and the other methods read these copies, so
 * later changes in the fight do not show in them. Train and Wound write to the player of the
 * request. The request and the fight are held by reference and must outlive the object.
 */
#include "play/Veterans.h"

#include "battle/told/Fight.h"
#include "people/People.h"
#include "play/Areas.h"
#include "play/Experience.h"
#include "play/Request.h"
#include "play/World.h"
#include "war/Opponents.h"

#include <algorithm>

namespace {

constexpr int PartsOfDefeat = 4;  // a defeat gives a quarter of the experience
constexpr int MostWounds = 3;
constexpr std::int64_t RestSeconds = std::int64_t{4} * 3600;

}  // namespace

Veterans::Veterans(Request& request, const Fight& fight) : _request(request), _fight(fight) {
    // Units on the player's side that are not among his own heroes are left out: they get neither
    // experience nor wounds.
    for (const Unit& unit : fight.Now().Units)
        if (unit.Owner == Side::Player && request.Player.Heroes.contains(unit.Hero)) _units.push_back(unit);
}

bool Veterans::AllStand() const {
    return std::ranges::all_of(_units, [](const Unit& unit) { return unit.Life > 0; });
}

// Both tests are needed: a hero who fell and was raised stands again, but still costs the bonus.
bool Veterans::NobodyFell() const { return AllStand() && std::ranges::none_of(_units, &Unit::WasRaised); }

int Veterans::LifeLeft() const {
    int life = 0;
    for (const Unit& unit : _units) life += unit.Life;
    return life;
}

Json Veterans::HeroIDs() const {
    Json heroes = Json::List();
    for (const Unit& unit : _units) heroes.Add(unit.Hero);
    return heroes;
}

// Whether enough other heroes are fit to fill the player's party.
bool Veterans::CanRest() const {
    constexpr int Company = 3;
    // The hero about to rest is still counted if he is fit. So four must be fit for three to
    // remain.
    return std::ranges::count_if(_request.Player.Heroes, [&](const auto& hero) {
               return hero.second.RestedAt <= _request.Now;
           }) > Company;
}

void Veterans::Wound() {
    if (_request.Game.Areas->Find(_fight.Where().Area).IsFirst()) return;
    for (const Unit& unit : _units) {
        if (unit.Life > 0) continue;
        HeroProgress& hero = _request.Player.Hero(unit.Hero);
        // After the third wound the count begins at 1 again, as the hero has rested since.
        int wounds = hero.Wounds % MostWounds + 1;
        // Too few others are fit: the count goes back to 2, and his next fall asks again.
        if (wounds == MostWounds && !CanRest()) --wounds;
        hero.Wounds = wounds;
        // Stored at once, so that CanRest sees it for the next fallen hero. With five fit heroes
        // two can be sent to rest after one battle, but not a third.
        if (wounds == MostWounds) hero.RestedAt = _request.Now + RestSeconds;
    }
}

int Veterans::ExperienceOf(const Unit& unit, Outcome outcome) const {
    const Occasion& where = _fight.Where();
    const Area& area = _request.Game.Areas->Find(where.Area);
    const Json& tiers = _request.Game.Rules["lvl_tiers"];
    const int experience =
        where.Defender > 0
            ? Experience::OfRaid(tiers,
                                 Opponents::StrengthOf(*People::ProfileOf(_request.Game, where.Defender)))
        : area.IsFirst() && where.Level == 1 ? Experience::OfFirstVictory(tiers)
                                             : Experience::OfVictory(tiers, unit.Level, area.Level);
    // The division rounds down: 50 becomes 12.
    return outcome == Outcome::Won ? experience : experience / PartsOfDefeat;
}

Json Veterans::Train(Outcome outcome) {
    // The two bonuses are added, not multiplied: a challenge won with all standing gives 60
    // percent, so 45 points bring 27 more.
    const int more = outcome != Outcome::Won ? 0
                                             : (NobodyFell() ? BonusAllStanding : 0) +
                                                   (_fight.Where().Challenge.empty() ? 0 : BonusOfChallenge);
    Json entries = Json::List();
    for (const Unit& unit : _units) {
        const int gained = ExperienceOf(unit, outcome), bonus = gained * more / 100;
        const Experience learned = Experience::Add(_request, unit.Hero, gained + bonus);
        // The order of the numbers is fixed: hero, unit, level before and after, then the rest.
        // With 40 points and a bonus of 4 the text ends in "|40|4|0|0|0|0".
        std::string entry = std::to_string(unit.Hero);
        for (const std::int64_t value : {std::int64_t(unit.ID), learned.LevelBefore, learned.Level,
                                         learned.Before, std::int64_t(gained), std::int64_t(bonus)})
            entry += "|" + std::to_string(value);
        entries.Add({{"h", entry + "|0|0|0|0"}, {"c", learned.Cards}});
    }
    return entries;
}

#pragma once
#include "base/Json.h"
#include "battle/rules/Unit.h"
#include "battle/story/Traveller.h"

#include <vector>

class Fight;
struct Profile;
struct Request;

// The player's heroes in a battle: their experience and their wounds.
class Veterans {
  public:
    Veterans(Request& request, const Fight& fight);
    bool AllStand() const;  // whether no hero lies fallen now; some may have been brought back
    bool NobodyFell() const;
    int LifeLeft() const;
    std::size_t Size() const { return _units.size(); }
    Json HeroIDs() const;

    // Gives each hero his experience. Returns "xp" of the claim.
    Json Train(Outcome outcome);
    // Gives each fallen hero a wound, except in the first area. With the third he has to rest, unless too few
    // others are fit.
    void Wound();

    // Additional experience in percent.
    static constexpr int BonusAllStanding = 10, BonusOfChallenge = 50;

  private:
    int ExperienceOf(const Unit& unit, Outcome outcome) const;
    bool CanRest() const;

    Request& _request;
    const Fight& _fight;
    std::vector<Unit> _units{};  // the player's heroes, with the fallen ones
};

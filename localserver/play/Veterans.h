#pragma once
#include "base/Json.h"
#include "battle/rules/Unit.h"
#include "battle/story/Traveller.h"

#include <vector>

class Fight;
struct Profile;
struct Request;

// The player's heroes who have fought a battle, and what it has made of them.
class Veterans {
  public:
    Veterans(Request& request, const Fight& fight);
    bool AllStand() const;  // now: a defeat can be bought off
    bool NobodyFell() const;
    int LifeLeft() const;
    std::size_t Size() const { return _units.size(); }
    Json HeroIDs() const;

    // What each hero has gained and become: "xp" of the claim.
    Json Train(Outcome outcome);
    // A hero who fell has a wound. With the third he has to rest.
    void Wound();

    // More experience, in hundredths.
    static constexpr int BonusAllStanding = 10, BonusOfChallenge = 50;

  private:
    int ExperienceOf(const Unit& unit, Outcome outcome) const;
    bool CanRest() const;

    Request& _request;
    const Fight& _fight;
    std::vector<Unit> _units{};  // also who has fallen
};

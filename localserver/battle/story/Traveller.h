#pragma once
#include "base/Json.h"

#include <string>

// How a battle has ended. Passed: the player goes on to the next level without a reward. Left: he has left,
// and can come back another day.
enum class Outcome { None, Won, Lost, Passed, Left };

// The player outside of this battle: what a level can read and change. The caller saves these changes
// together with the battle, or neither.
class Traveller {
  public:
    virtual ~Traveller() = default;
    // `kind`: "gold", "gems" or "goldw".
    virtual int Money(const std::string& kind) const = 0;
    virtual int CountOf(int card) const = 0;
    virtual bool Remembers(const std::string& note) const = 0;
    // What has changed for the player, in the form that clients read.
    virtual Json Changes() const = 0;

    // Callers have checked that the player has so much.
    virtual void Pay(const std::string& kind, int amount) = 0;
    virtual void TakeCards(int card, int number) = 0;
    // Gives rewards, in the form of level files.
    virtual void Give(const Json& rewards) = 0;
    // Whether this level has given the player this card before. False for all other rewards, such as gold,
    // which he gets each time.
    virtual bool HasBeenGiven(const Json& /*reward*/) const { return false; }
    virtual void Remember(const std::string& note) = 0;
    virtual void Forget(const std::string& note) = 0;
    virtual void OpenArea(int area) = 0;
    // Whether a battle in this level still lies ahead of the player, now or when he plays the completed area
    // again.
    virtual bool CanSkip(const std::string& /*level*/) const { return true; }
    // The next time that the player comes to this level, he passes it without a battle.
    virtual void SkipLevel(const std::string& level) = 0;
    // Whether a member of the player's clan can lend him a hero's card for this battle.
    virtual bool HasHelpers() const { return false; }
    virtual bool CanHelp(int /*member*/) const { return false; }
    // The step that gives the card of this member.
    virtual Json TakeHelp(int /*member*/) { return {}; }
    // Whether the player can no longer win the challenge of this battle.
    virtual bool HasLostChallenge() const { return false; }
    // Called once, when the battle is over, unless the player has left it: gives him his rewards, and returns
    // the last element's keys about the campaign ("next" ...).
    virtual Json Settle(Outcome outcome, const Json& rewards) = 0;
};

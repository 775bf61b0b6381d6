#pragma once
#include "base/Json.h"

#include <string>

// Whether and how a battle has ended. Who has passed a level goes on to the next one without a reward, and
// who has left it comes back another day.
enum class Outcome { None, Won, Lost, Passed, Left };

// The player beyond this battle: what a level may ask of him and change. Whoever runs the battle keeps these
// changes and the battle together, or neither.
class Traveller {
  public:
    virtual ~Traveller() = default;
    // "gold", "gems" or "goldw".
    virtual int Money(const std::string& kind) const = 0;
    virtual int CountOf(int card) const = 0;
    virtual bool Remembers(const std::string& note) const = 0;
    // What has changed of all this, as clients read it.
    virtual Json Changes() const = 0;

    // Never more than he has: whoever calls these has asked before.
    virtual void Pay(const std::string& kind, int amount) = 0;
    virtual void TakeCards(int card, int number) = 0;
    // Rewards, as levels author them.
    virtual void Give(const Json& rewards) = 0;
    // A card that he has got here on an earlier walk. Gold is given each time.
    virtual bool HasBeenGiven(const Json& /*reward*/) const { return false; }
    virtual void Remember(const std::string& note) = 0;
    virtual void Forget(const std::string& note) = 0;
    virtual void OpenArea(int area) = 0;
    // Whether he still has to fight there before he can go on.
    virtual bool CanSkip(const std::string& /*level*/) const { return true; }
    // When he comes there next, and only then.
    virtual void SkipLevel(const std::string& level) = 0;
    // Other members of his clan come along with a card. Who travels alone has no helpers.
    virtual bool HasHelpers() const { return false; }
    virtual bool CanHelp(int /*member*/) const { return false; }
    // The card that he brings, as a step gives it.
    virtual Json TakeHelp(int /*member*/) { return {}; }
    // What he wanted to prove in this battle, he has not.
    virtual bool HasLostChallenge() const { return false; }
    // The battle is over: pays him, once, and returns what the last element tells of the campaign ("next"
    // ...).
    virtual Json Settle(Outcome outcome, const Json& rewards) = 0;
};

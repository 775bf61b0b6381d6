#pragma once
#include "base/Json.h"

#include <string>

// Whether and how a battle has ended. Who has passed a level goes on to the next one without a reward, and
// who has left it comes back another day.
enum class Outcome { None, Won, Lost, Passed, Left };

// The player beyond this battle: what a level may ask of him and change. The caller who runs the battle keeps
// these changes and the battle together, or neither.
class Traveller {
  public:
    virtual ~Traveller() = default;
    // "gold", "gems" or "goldw".
    virtual int Money(const std::string& kind) const = 0;
    virtual int CountOf(int card) const = 0;
    virtual bool Remembers(const std::string& note) const = 0;
    // What has changed of all this, as clients read it.
    virtual Json Changes() const = 0;

    // Never more than the player has: callers have asked before.
    virtual void Pay(const std::string& kind, int amount) = 0;
    virtual void TakeCards(int card, int number) = 0;
    // Rewards, as levels author them.
    virtual void Give(const Json& rewards) = 0;
    // A card that the player has got here on an earlier walk. Gold is given each time.
    virtual bool HasBeenGiven(const Json& /*reward*/) const { return false; }
    virtual void Remember(const std::string& note) = 0;
    virtual void Forget(const std::string& note) = 0;
    virtual void OpenArea(int area) = 0;
    // Whether the player still has to fight there before he can go on.
    virtual bool CanSkip(const std::string& /*level*/) const { return true; }
    // When the player comes there next, and only then.
    virtual void SkipLevel(const std::string& level) = 0;
    // Other members of the player's clan come along with a card. Without a clan there are no helpers.
    virtual bool HasHelpers() const { return false; }
    virtual bool CanHelp(int /*member*/) const { return false; }
    // The card that this member brings, as a step gives it.
    virtual Json TakeHelp(int /*member*/) { return {}; }
    // The player can't prove in this battle any more what he wanted to prove.
    virtual bool HasLostChallenge() const { return false; }
    // The battle is over: pays the player, once, and returns what the last element tells of the campaign
    // ("next" ...).
    virtual Json Settle(Outcome outcome, const Json& rewards) = 0;
};

/*
 * Declares the link through which a battle, knowing only the Traveller interface, reads and
 * changes the profile of the player who sent the request. It has no state of its own, just
 * references to that request and the fight.
 */
#pragma once
#include "battle/story/Traveller.h"

class Fight;
struct Request;

// The Traveller of a battle: reads and changes the profile of the request's player.
class ProfileTraveller : public Traveller {
  public:
    // Nothing is copied, so the request and the fight must outlive this object.
    ProfileTraveller(Request& request, const Fight& fight) : _request(request), _fight(fight) {}

    int Money(const std::string& kind) const override;
    int CountOf(int card) const override;
    bool Remembers(const std::string& note) const override;
    Json Changes() const override;
    void Pay(const std::string& kind, int amount) override;
    void TakeCards(int card, int number) override;
    void Give(const Json& rewards) override;
    bool HasBeenGiven(const Json& reward) const override;
    void Remember(const std::string& note) override;
    void Forget(const std::string& note) override;
    void OpenArea(int area) override;
    bool CanSkip(const std::string& level) const override;
    void SkipLevel(const std::string& level) override;
    bool HasHelpers() const override;
    bool CanHelp(int member) const override;
    Json TakeHelp(int member) override;
    bool HasLostChallenge() const override;
    Json Settle(Outcome outcome, const Json& rewards) override;

  private:
    // Not const, because the player's profile is changed through it.
    Request& _request;
    // Only read, for the occasion and the state of the challenge.
    const Fight& _fight;
};

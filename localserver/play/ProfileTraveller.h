#pragma once
#include "battle/story/Traveller.h"

struct Occasion;
struct Request;

// The player of a request, as his battle sees and changes him.
class ProfileTraveller : public Traveller {
  public:
    ProfileTraveller(Request& request, const Occasion& occasion) : _request(request), _occasion(occasion) {}

    int Money(const std::string& kind) const override;
    int CountOf(int card) const override;
    bool Remembers(const std::string& note) const override;
    Json Changes() const override;
    void Pay(const std::string& kind, int amount) override;
    void TakeCards(int card, int number) override;
    void Give(const Json& rewards) override;
    void Remember(const std::string& note) override;
    void OpenArea(int area) override;
    void SkipLevel(const std::string& level) override;
    Json Settle(Outcome outcome, const Json& rewards) override;

  private:
    Request& _request;
    const Occasion& _occasion;
};

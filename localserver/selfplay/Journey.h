#pragma once
#include "battle/rules/Muster.h"
#include "battle/story/Traveller.h"

#include <map>
#include <set>
#include <string>
#include <vector>

class CardList;
struct Rulebook;

// A simulated player with all that he has got by winning each level up to a point of the campaign.
class Journey : public Traveller {
  public:
    // `pages`: the page "rules" that clients get.
    Journey(const Rulebook& rules, const CardList& cards, const Json& pages);

    // The player's heroes with the best gear and cards that he owns.
    Party Company() const;
    // Adds what a victory in an area of this level brings: experience, rewards and new heroes. Potions won
    // before are used up.
    void Pass(const std::string& level, int areaLevel, const Json& rewards);

    int Money(const std::string& kind) const override;
    int CountOf(int card) const override;
    bool Remembers(const std::string& note) const override { return _notes.contains(note); }
    Json Changes() const override { return Json::Object(); }
    void Pay(const std::string& kind, int amount) override { _money[kind] -= amount; }
    void TakeCards(int card, int number) override { _own[card] -= number; }
    void Give(const Json& rewards) override;
    void Remember(const std::string& note) override { _notes.insert(note); }
    void Forget(const std::string& note) override { _notes.erase(note); }
    void OpenArea(int /*area*/) override {}
    void SkipLevel(const std::string& /*level*/) override {}
    Json Settle(Outcome /*outcome*/, const Json& /*rewards*/) override { return Json::Object(); }

  private:
    int Level() const;
    void DrinkUp();
    std::vector<int> Worn(const Unit& hero, std::map<int, int>& left) const;

    static constexpr int Draught = 77;

    const Rulebook& _rules;
    const CardList& _cards;
    std::size_t _deckSize = 0;
    int _leastOfClass = 0;
    Json _tiers{};        // the experience with which each level of heroes begins
    int _experience = 0;  // all heroes have the same experience
    std::vector<int> _heroes{11};
    std::map<int, int> _own{{111, 4}, {Draught, 3}};
    std::vector<int> _won{};  // cards, the newest one first
    std::map<std::string, int> _money{};
    std::set<std::string> _notes{};
};

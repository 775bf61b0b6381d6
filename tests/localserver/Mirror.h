#pragma once
#include "base/Json.h"
#include "battle/cards/CardList.h"

#include <map>
#include <string>
#include <vector>

// A battle as a client sees it: read from a load, and changed by each element of "actions". It has no access
// to the rules or to the server's battle.
class Mirror {
  public:
    Mirror(const CardList& cards, const Json& load);

    void Play(const Json& actions);
    std::string Digest() const;
    // The board and the hand as a text, to be compared with another mirror.
    std::string Print() const;
    // Faults that a client would notice, such as a wrong digest, unknown cards and units, or steps that don't
    // lead to the tile that the move names.
    const std::vector<std::string>& Faults() const { return _faults; }

  private:
    using Fields = std::vector<std::string>;
    using Units = std::map<int, Fields>;
    using Cards = std::map<int, Fields>;

    void Perform(const Json& element);
    void Walk(const Json& element);
    void Strike(const Json& element);
    void PlayCard(const Json& element);
    void PlayKey(const std::string& key, const Json& value);
    void Change(const Json& change);
    void Update(const Json& values);

    void AddUnit(const Json& record);
    void AddToPlay(const Json& record);
    void AddUsers(const Json& records);
    void TakeFromHand(const Json& records);
    Fields* Unit(const Json& id);
    Fields* InPlay(int id);
    Fields& Replace(Cards& cards, const Fields& card);
    void Fault(const std::string& fault) { _faults.push_back(fault); }

    const CardList& _cards;
    int _user = 0;
    Units _units{};
    Cards _hand{}, _inPlay{};
    std::map<std::string, std::string> _users{}, _ground{};
    std::map<std::string, int> _obstacles{};
    std::vector<std::string> _faults{};
};

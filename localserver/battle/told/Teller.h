#pragma once
#include "battle/rules/Battle.h"
#include "battle/story/Stage.h"
#include "battle/told/Occasion.h"

#include <map>
#include <string>
#include <vector>

class CardList;
class Scene;

// Tells a client what happens, as the elements of "actions". What there is to see comes as a call and opens
// an element. All else is found by comparison: before the next element opens, whatever differs from what the
// client knows is written to this one. So nobody who changes a battle has to think of telling it.
class Teller : public Stage {
  public:
    // The client knows the battle as it stands now.
    Teller(const Battle& battle, const Occasion& occasion, const CardList& cards);

    void Moves(const Unit& unit, const std::string& steps, Tile to) override;
    void Plays(const Unit& by, const Card& card, int target, const std::vector<Card>& discards) override;
    void Strikes(const Attack& attack) override;
    void EndsTurn(Side side, const std::vector<Card>& discards) override;
    void BeginsTurn(Side side) override;
    void IsPushed(const Unit& unit, Tile to, bool jumps) override;
    void IsHurt(const Unit& unit, int damage, Element kind) override;
    void Triggers(const Card& card) override;
    void Show(const Json& element) override;

    // What was told since the last call, complete: a list of elements.
    Json Take();
    // What scenes have only shown, as it is told again to a client that loads the battle now.
    const Json& Shown() const { return _shown; }
    // The battle as a whole: "game" and "user" of a reply that loads it.
    Json Load(const Scene& scene) const;
    // What the client computes from its own board at the beginning of a turn.
    std::string Digest() const;

  private:
    void Open(Json element);
    // Writes what differs to the open element, and to more of them where the order in which clients play the
    // keys asks for it.
    void Compare();
    std::string RecordOf(const Unit& unit) const;
    std::string RecordOf(const Card& card) const;

    const Battle& _battle;
    const Occasion& _occasion;
    const CardList& _cards;
    BattleState _known;
    std::map<int, Stats> _values{};  // of each unit, as told
    std::vector<Json> _elements{};   // the last one is open
    Json _shown = Json::List();
};

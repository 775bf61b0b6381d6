#pragma once
#include "battle/rules/Battle.h"
#include "battle/story/Stage.h"
#include "battle/told/BattleRecords.h"

#include <array>
#include <map>
#include <string>
#include <string_view>
#include <vector>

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
    void Stays(const Unit& unit) override;
    void Show(const Json& element) override;

    // What was told since the last call, complete: a list of elements.
    Json Take();
    // The battle as a whole, with the open question: "game" and "user" of a reply that loads it.
    Json Load(const Scene& scene) const;
    // Both users by their ids, and how the battle has ended for them.
    Json Users(Outcome outcome) const;
    // What the client computes from its own board at the beginning of a turn.
    std::string Digest() const;

  private:
    // An element that shows nothing by itself, holds up nobody, and can be skipped with what is around it.
    static Json Silent();
    void Open(Json element);
    bool HasNewcomer() const;  // whom clients do not know yet
    // The open element, or a silent one.
    Json& Opened();
    // Clients read the keys of one element in a fixed order. What has happened after what this key tells goes
    // into an element of its own.
    void SplitAfter(std::string_view key);
    // This side has played or thrown away these cards before the client's eyes.
    void TakeFromHand(Side side, const std::vector<Card>& cards);

    // ---- what differs ----
    // Writes it to the open element, and to more of them where it has a code of its own.
    void Compare();
    void CompareActor();
    void ComparePiles(Side side);
    void CompareCardsInPlay();
    void EntersPlay(const Card& card);
    void ChangesInPlay(const Card& before, const Card& card);
    void CompareCounts(const Card& before, const Card& card);
    void CompareUsers();
    void CompareUnits();
    void CompareUnit(const Unit& before, const Unit& unit);
    void CompareGround();

    const Battle& _battle;
    const Occasion& _occasion;
    const BattleRecords _records;
    BattleState _known;
    std::map<int, Values> _values{};      // of each unit, as told
    std::array<std::string, 2> _users{};  // what both sides have, as told
    std::vector<Json> _elements{};        // the last one is open
    std::vector<Json> _following{};       // what differs and has to come after it
    int _actor = 0;                       // who moves, strikes or plays in the open element
    Card _played{};                       // the last one of this request, and the element that tells it
    std::size_t _playedIn = 0;
};

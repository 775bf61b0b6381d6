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

// Writes the elements of "actions" that show clients what happens. Visible events come as calls: each begins
// an element, or adds to the last one. Other changes are found by comparison: before the next element begins,
// all that differs from what the client knows is written to the current one. So the rules need not report
// each change.
class Teller : public Stage {
  public:
    // Tells what changes from now on: the client knows the present state of the battle.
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

    // All elements since the last call.
    Json Take();
    // The battle as a whole, with the open question: "game" and "user" of a reply that loads it.
    Json Load(const Scene& scene) const;
    // The records of both users by their ids, with the outcome for each.
    Json Users(Outcome outcome) const;
    // A hash of the battle. Clients compute it, too, at the beginning of a turn, and load the battle anew if
    // theirs differs.
    std::string Digest() const;

  private:
    // An element that shows nothing itself and takes no time. It only has keys for changes.
    static Json Silent();
    void Open(Json element);
    bool HasNewcomer() const;  // whether there is a unit that clients don't know yet
    // The last element, or a new silent one.
    Json& Opened();
    // Begins a new element if the last one has this key. Clients read an element's keys in a fixed order, so
    // later events need their own element.
    void SplitAfter(std::string_view key);
    // Notes that clients have seen these cards leave the hand.
    void TakeFromHand(Side side, const std::vector<Card>& cards);

    // ---- differences ----
    // Writes all differences to the last element; some need elements of their own after it.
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
    std::map<int, Values> _values{};      // the values of each unit that the client knows
    std::array<std::string, 2> _users{};  // the records of both users that the client knows
    std::vector<Json> _elements{};        // the last one still gets keys
    std::vector<Json> _following{};       // differences that need elements of their own
    int _actor = 0;                       // the unit that moves, attacks or plays a card in the last element
    // The last card that was played since Take was called, and the index of its element.
    Card _played{};
    std::size_t _playedIn = 0;
};

// The end of a turn, the night, and the beginning of the next turn.
#include "battle/rules/Battle.h"
#include "battle/rules/Step.h"
#include "battle/rules/Witness.h"

#include <algorithm>

namespace {

// From round 2 on a turn begins with at least 4 cards in hand. A hero gets 1 more power a turn if his
// side has no other hero, not even a fallen one.
constexpr int LeastHand = 4, PowerAlone = 1;

}  // namespace

void Battle::EndTurn(const Order& order, Witness& witness) {
    const Side side = _now.Active();
    std::vector<Card> discards;
    for (const Card& card : _now.PilesOf(side).Hand)
        if (std::ranges::find(order.Discards, card.ID) != order.Discards.end()) discards.push_back(card);
    witness.EndsTurn(side, discards);
    Discard(side, order.Discards);
    Trigger("end", 0, {}, witness);
    StandOnZones(side, witness);
    CountDown(side, true);
    ClearBroken();
    _now.IsTurnOver = true;
}

// Broken chests go at the end of the turn, when players have seen them open.
void Battle::ClearBroken() {
    std::vector<int> broken;
    for (const Unit& unit : _now.Units)
        if (unit.IsChest && unit.Life <= 0 && !unit.IsGone) broken.push_back(unit.ID);
    for (const int chest : broken) Remove(chest);
}

void Battle::EndRound(Witness& witness) {
    const int taken = TakenByNight();
    std::vector<int> awake;
    for (const Unit& unit : _now.Units)
        if (unit.Stands()) awake.push_back(unit.ID);
    for (const int unit : awake) {
        if (Get(unit).IsChest && _now.Turn + 1 >= Get(unit).Until) Remove(unit);
        Hurt(unit, taken, {}, witness);
    }
}

void Battle::BeginTurn(Witness& witness) {
    const Side side = Other(_now.Active());
    if (side == Side::Player) {
        EndRound(witness);
        _now.IsTruce = false;
    }
    witness.BeginsTurn(side);
    ++_now.Turn;
    _now.IsTurnOver = false;
    CountDown(side, false);
    const int heroes = int(std::ranges::count_if(
        _now.Units, [side](const Unit& unit) { return unit.IsHero() && unit.Owner == side; }));
    for (Unit& unit : _now.Units)
        if (unit.Owner == side) MakeReady(unit, unit.IsHero() && heroes == 1 ? PowerAlone : 0);
    Trigger("start", 0, {}, witness);
    // Draws a card for each hero, also for fallen ones, or more to have 4 in hand. The hand grows to 8 cards
    // at most, of which the side may keep 7 at the end of the turn; but a side with heroes always draws one.
    const int hand = int(_now.PilesOf(side).Hand.size());
    const int most = std::max(int(CardsKept) + 1 - hand, 1);
    if (_now.Round() > 1) Draw(side, std::min(std::max(heroes, LeastHand - hand), most));
}

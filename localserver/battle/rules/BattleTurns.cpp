// The end of a turn, the night, and the beginning of the next turn.
#include "battle/rules/Battle.h"
#include "battle/rules/Step.h"
#include "battle/rules/Witness.h"

void Battle::EndTurn(const Order&, Witness& witness) {
    const Side side = _now.Active();
    witness.EndsTurn(side, {});
    Trigger("end", 0, {}, witness);
    StandOnZones(side, witness);
    CountDown(side, true);
    _now.IsTurnOver = true;
}

void Battle::BeginTurn(Witness& witness) {
    const Side side = Other(_now.Active());
    witness.BeginsTurn(side);
    ++_now.Turn;
    _now.IsTurnOver = false;
    CountDown(side, false);
    Trigger("start", 0, {}, witness);
}

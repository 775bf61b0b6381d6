#pragma once
#include "battle/board/AttackRecord.h"
#include "battle/board/CardPlayRecord.h"

// Lines of the battle log for attacks and played cards.
namespace LogActionCombat {

void RecordPlayCard(const CardPlayRecord& play);
// `play`: the card that has made the hero attack, if any. Call this after the hits, since the line names who
// has died.
void RecordAttack(const AttackRecord& attack, const CardPlayRecord* play = nullptr);

}  // namespace LogActionCombat

/*
 * Defines the shared event and a default empty list, static because callers get a reference.
 */
#include "battle/board/BattleBoard.h"

engine::Event<const BattleBoard::CardPointer&> BattleBoard::CardInPlayUpdated;

const RecordList<ServerCard>& BattleBoard::CardsInPlay() const {
    static const RecordList<ServerCard> none;
    return none;
}

#pragma once
#include "foundation/records/JSONSerializable.h"

#include <cstdint>

class ServerCard;

// Lines of the battle log for cards that come and go.
namespace LogActionCards {

using Cards = RecordList<ServerCard>;

void RecordDrawCards(int32_t userID, const Cards& cards);
void RecordDrawCardsFromDiscard(int32_t userID, const Cards& cards);
void RecordDiscardCards(int32_t userID, const Cards& cards);
void RecordCardsToDeck(int32_t userID, const Cards& cards);

}  // namespace LogActionCards

#pragma once
#include "foundation/records/JSONSerializable.h"

class ServerCard;

// Makes cards of rewards that are only looked at: sorted by type, without entries that the client does not
// know. Where an entry is claimed by its place, use ServerCard::CreateCardsFromRewards.
RecordList<ServerCard> ReadShownRewards(const engine::Json& rewards);

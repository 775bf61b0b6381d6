#pragma once
#include "foundation/records/JSONSerializable.h"

class ServerCard;

// The cards of reward entries that are only looked at: by type, without those that the client does not know.
// Where an entry is claimed by its place, use ServerCard::CreateCardsFromRewards.
RecordList<ServerCard> ReadShownRewards(const engine::Json& rewards);

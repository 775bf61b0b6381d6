#pragma once
#include "foundation/records/JSONSerializable.h"

class ServerCard;

// Something that the player has been given and may take.
class ServerReward : public IJSONSerializable {
  public:
    // Read again, only the amounts of its cards are new: claims name their places.
    void UpdateFromJSON(const engine::Json& node, const JSONOptions& options = {}) override;

    int32_t ID = 0;
    std::string Text{};
    float TimeAdded = 0;  // on the engine's clock
    bool Claimed = false;
    RecordList<ServerCard> Cards{};  // none for an entry that gives no card
};

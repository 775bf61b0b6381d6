#pragma once
#include "foundation/records/JSONSerializable.h"

class ServerCard;

// Something that the player has been given and may take.
class ServerReward : public IJSONSerializable {
  public:
    // An update keeps the cards in their places, and changes only their amounts: claims name cards by place.
    void UpdateFromJSON(const engine::Json& node, const JSONOptions& options = {}) override;

    int32_t ID = 0;
    std::string Text{};
    float TimeAdded = 0;  // when the reward came, in seconds of the engine's clock
    bool Claimed = false;
    RecordList<ServerCard> Cards{};  // an entry that gives no card is null
};

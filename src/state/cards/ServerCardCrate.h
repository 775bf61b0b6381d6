#pragma once
#include "state/cards/ServerCard.h"

// A reward that holds others: each slot gives as many of its cards as `SlotMultiplier` says, usually one.
class ServerCardCrate : public ServerCard {
  public:
    explicit ServerCardCrate(CardType type) : ServerCard(type) {}

    void ReadJSON(const engine::Json& crate);
    void ReadContents(const engine::Json& slots);

    std::vector<RecordList<ServerCard>> Contents{};
    int32_t SlotMultiplier = 1;
    bool ShowAsPack = false;
    std::string Message{};
};

#pragma once
#include "foundation/records/JSONSerializable.h"
#include "state/codes/CardCodes.h"

// A card pack of the store: what is in it, and how far the player is from its guaranteed cards.
class PackInfo : public IJSONSerializable {
  public:
    PackInfo(std::string key, const engine::Json& node);
    void UpdateFromJSON(const engine::Json& node, const JSONOptions& options = {}) override;
    void UpdateStreaksUsers(const engine::Json& counts);

    std::string ID{}, Name{}, Text{};
    int32_t CardCount = 0;
    CardMainType CardType = CardMainType::NA;
    engine::OrderedMap<std::string, std::string> Rates{};  // percent by rarity, from "1": the most common
    // By rarity: in this many packs, one such card is certain.
    engine::OrderedMap<std::string, int32_t> Streaks{};
    // By rarity: packs left until such a card is certain.
    engine::OrderedMap<std::string, int32_t> StreaksUser{};
};

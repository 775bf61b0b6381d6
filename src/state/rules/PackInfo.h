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
    // By rarity, from "1" for common cards: the percentage of packs whose best card is of this rarity.
    engine::OrderedMap<std::string, std::string> Rates{};
    // By rarity, from "0" for common cards: in this many packs, a card of at least this rarity is certain.
    engine::OrderedMap<std::string, int32_t> Streaks{};
    // By rarity, from "0" for common cards: packs left until a card of at least this rarity is certain.
    engine::OrderedMap<std::string, int32_t> StreaksUser{};
};

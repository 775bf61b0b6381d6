#pragma once
#include "engine/core/Upward.h"
#include "state/codes/CardCodes.h"

#include <cstdint>
#include <functional>

class StoreLists;

// What the store has for a player in need. Each call says whether something was shown: if not, nobody is
// called back.
class Offers : public engine::Upward<Offers> {
  public:
    using Callback = std::function<void()>;

    virtual ~Offers() = default;
    virtual bool ShowPremium(int32_t /*gameID*/, Callback /*bought*/) { return false; }
    // A video that opens the locked card of this battle's loot.
    virtual bool ShowVideoForCard(int32_t /*gameID*/, Callback /*unlocked*/, Callback /*declined*/) {
        return false;
    }
    // The player can't pay this price. The shop has its own words for a card that pays.
    virtual bool ShowMissingMoney(MoneyType, int32_t /*price*/, const StoreLists* = nullptr) { return false; }
};

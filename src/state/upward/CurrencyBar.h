#pragma once
#include "engine/core/Upward.h"

#include <cstdint>
#include <optional>

// The bar above the screens that counts the player's gold, gems and war tokens. Without a bar these functions
// do nothing.
class CurrencyBar : public engine::Upward<CurrencyBar> {
  public:
    struct Amounts {
        std::optional<int32_t> Gold{}, Gems{}, WarTokens{};
    };

    virtual ~CurrencyBar() = default;
    virtual void SetCurrencies(const Amounts&) {}  // shows these amounts, without counting up to them
    virtual void AddCurrencies(const Amounts&) {}  // counts up or down by these amounts, without a sound
    virtual void RefreshCurrencies() {}            // counts up or down to the amounts of the player's record
};

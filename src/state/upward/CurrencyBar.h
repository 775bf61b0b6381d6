#pragma once
#include "engine/core/Upward.h"

#include <cstdint>
#include <optional>

// The player's money as the screens show it. It gets the amounts that the client expects, and those that the
// server sends.
class CurrencyBar : public engine::Upward<CurrencyBar> {
  public:
    struct Amounts {
        std::optional<int32_t> Gold{}, Gems{}, WarTokens{};
    };

    virtual ~CurrencyBar() = default;
    virtual void SetCurrencies(const Amounts&) {}  // shows these amounts, without counting up to them
    virtual void AddCurrencies(const Amounts&) {}  // counts up or down by these amounts, without a sound
    virtual void RefreshCurrencies() {}            // shows the amounts of the player's record
};

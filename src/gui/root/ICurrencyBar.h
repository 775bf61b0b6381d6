#pragma once
#include "engine/core/Ref.h"

// The bar with the player's money. The root shows it with the screens that want it.
struct ICurrencyBar {
    static engine::Ref<ICurrencyBar> Current;  // the bar names itself here when it wakes

    virtual ~ICurrencyBar() = default;
    virtual void Show() = 0;
    virtual void Hide() = 0;
};

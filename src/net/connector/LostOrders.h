#pragma once
#include "engine/core/Upward.h"
#include "net/package/VanePackage.h"

// The answer to an order was lost. After `seconds`, in which a slow server can finish the order, loads the
// data that show whether it was carried out. Also calls its `CallbackError`, which ends what the screen has
// begun.
class LostOrders {
  public:
    virtual ~LostOrders() = default;
    virtual void LoadAnew(VanePackage& lost, double /*seconds*/) {
        if (lost.CallbackError) lost.CallbackError(lost);
    }
};

// Loads the player's data after a lost order.
class LostPayments : public LostOrders, public engine::Upward<LostPayments> {
  public:
    // For an order that was carried out, but whose answer doesn't show what it has changed: loads that, and
    // calls the order's `CallbackSuccess`.
    virtual void LoadMissing(VanePackage& done) { done.Succeed(); }
};
// Loads the battle after a lost move.
class LostMoves : public LostOrders, public engine::Upward<LostMoves> {};

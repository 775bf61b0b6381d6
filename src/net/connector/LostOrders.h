#pragma once
#include "engine/core/Upward.h"
#include "net/package/VanePackage.h"

// Loads anew what an order was about, when nobody can tell whether it was done; after so many seconds, as a
// slow server may be at it still. Calls its `CallbackError`, to tidy up, when the data are there or on their
// way.
class LostOrders {
  public:
    virtual ~LostOrders() = default;
    virtual void LoadAnew(VanePackage& lost, double /*seconds*/) {
        if (lost.CallbackError) lost.CallbackError(lost);
    }
};

// The player's data.
class LostPayments : public LostOrders, public engine::Upward<LostPayments> {
  public:
    // Of an order that was done, and whose answer doesn't show what it has changed. Calls its
    // `CallbackSuccess`.
    virtual void LoadNews(VanePackage& done) { done.Succeed(); }
};
class LostMoves : public LostOrders, public engine::Upward<LostMoves> {};  // the battle on the board

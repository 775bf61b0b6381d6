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

class LostPayments : public LostOrders, public engine::Upward<LostPayments> {};  // the player's data
class LostMoves : public LostOrders, public engine::Upward<LostMoves> {};        // the battle on the board

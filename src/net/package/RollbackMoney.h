#pragma once
#include <cstdint>

// Money that a refused request gives back. An amount counts until the server tells the money anew: that has
// undone already what the server did not do.
class RollbackMoney {
  public:
    RollbackMoney& operator=(int32_t amount);
    RollbackMoney& operator+=(int32_t amount) { return *this = *this + amount; }
    operator int32_t() const;  // 0 once the money was told anew

    int32_t Undone() const;  // ... and what it was then
    // Lets an amount that the server's word has undone count again, and returns it.
    int32_t Revive();

  private:
    int32_t _amount = 0;
    uint32_t _edition = 0;
};

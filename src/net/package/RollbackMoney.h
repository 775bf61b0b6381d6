#pragma once
#include <cstdint>

// Money that a refused request gives back. An amount counts only until the server sends the player's money
// anew: the money that was sent does not include the refused change.
class RollbackMoney {
  public:
    RollbackMoney& operator=(int32_t amount);
    RollbackMoney& operator+=(int32_t amount) { return *this = *this + amount; }
    operator int32_t() const;  // 0 once the server has sent the money anew

    int32_t Undone() const;  // the amount that no longer counts, since the server has sent the money anew
    // If the amount no longer counts, lets it count again and returns it. Else returns 0.
    int32_t Revive();

  private:
    int32_t _amount = 0;
    uint32_t _edition = 0;
};

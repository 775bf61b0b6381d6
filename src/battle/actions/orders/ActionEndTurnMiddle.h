#pragma once
#include "battle/board/ClientAction.h"

#include <cstdint>

// Tells the battle log whose turn begins.
class ActionEndTurnMiddle : public ClientAction {
  public:
    void DoReadJSON(const engine::Json& element) override { _userID = element["au"].Int(); }
    void LogAction() override;
    float DelayAfter() const override { return 0; }

  private:
    int32_t _userID = 0;
};

#pragma once
#include "battle/board/ClientAction.h"

// The player leaves the battle, without a summary.
class ActionLeaveGame : public ClientAction {
  public:
    void OnPerform(bool activeTurn) override;
};

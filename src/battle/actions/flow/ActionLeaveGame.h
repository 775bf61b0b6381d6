#pragma once
#include "battle/board/ClientAction.h"

// The battle lets the player go. Nothing follows.
class ActionLeaveGame : public ClientAction {
  public:
    void OnPerform(bool activeTurn) override;
};

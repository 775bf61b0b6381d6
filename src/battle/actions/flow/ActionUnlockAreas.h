#pragma once
#include "battle/board/ClientAction.h"

// New areas of the map open as soon as the server tells of them, even if the player skips the story.
class ActionUnlockAreas : public ClientAction {
  public:
    void DoReadJSON(const engine::Json& element) override;
};

#pragma once
#include "battle/board/PostAction.h"

// A hero is pushed or teleported to another tile.
class PostActionForcedMove : public PostAction {
  protected:
    void OnPerform(bool turnReplay) override;
};

#pragma once
#include "battle/board/PostAction.h"

// A hero is thrown back, or stands somewhere else at once.
class PostActionForcedMove : public PostAction {
  protected:
    void OnPerform(bool turnReplay) override;
};

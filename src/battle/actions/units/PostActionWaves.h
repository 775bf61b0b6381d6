#pragma once
#include "battle/board/PostAction.h"

// Updates the turn in which the next wave of enemies comes.
class PostActionWaves : public PostAction {
  protected:
    void OnPerform(bool turnReplay) override;
};

#pragma once
#include "battle/board/PostAction.h"

// Updates the number of the current wave of enemies, and the turn in which the next one comes.
class PostActionWaves : public PostAction {
  protected:
    void OnPerform(bool turnReplay) override;
};

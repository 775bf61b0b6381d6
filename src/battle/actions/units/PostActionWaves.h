#pragma once
#include "battle/board/PostAction.h"

// Updates when the next enemies come.
class PostActionWaves : public PostAction {
  protected:
    void OnPerform(bool turnReplay) override;
};

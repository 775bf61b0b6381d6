#pragma once
#include "battle/board/PostAction.h"

// When the next enemies come.
class PostActionWaves : public PostAction {
  protected:
    void OnPerform(bool turnReplay) override;
};

#pragma once
#include "battle/board/PostAction.h"

// A hero leaves the board for good.
class PostActionDestroy : public PostAction {
  public:
    bool Instant = false;

  protected:
    void OnPerform(bool turnReplay) override;
};

#pragma once
#include "battle/board/PostAction.h"

// Cards of a hand are discarded.
class PostActionDiscard : public PostAction {
  protected:
    void OnPerform(bool turnReplay) override;
};

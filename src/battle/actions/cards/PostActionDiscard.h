#pragma once
#include "battle/board/PostAction.h"

// A player discards cards from the hand.
class PostActionDiscard : public PostAction {
  protected:
    void OnPerform(bool turnReplay) override;
};

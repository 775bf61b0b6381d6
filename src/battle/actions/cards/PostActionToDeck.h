#pragma once
#include "battle/board/PostAction.h"

// Cards are shuffled into a deck: discarded ones, those of a hand, or others.
class PostActionToDeck : public PostAction {
  protected:
    void OnPerform(bool turnReplay) override;
};

#pragma once
#include "battle/board/PostAction.h"

// The sizes of the players' decks, hands and discard piles have changed.
class PostActionUpdateUserGames : public PostAction {
  protected:
    void OnPerform(bool turnReplay) override;
};

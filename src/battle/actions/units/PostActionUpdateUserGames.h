#pragma once
#include "battle/board/PostAction.h"

// Decks, hands and discard piles of those who fight have another size.
class PostActionUpdateUserGames : public PostAction {
  protected:
    void OnPerform(bool turnReplay) override;
};

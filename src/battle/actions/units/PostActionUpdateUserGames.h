#pragma once
#include "battle/board/PostAction.h"

// Updates the sizes of the players' decks, hands and discard piles, and how many potions they have left.
class PostActionUpdateUserGames : public PostAction {
  protected:
    void OnPerform(bool turnReplay) override;
};

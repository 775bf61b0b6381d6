#pragma once
#include "battle/board/PostAction.h"

// Marks and things on the board have changed.
class PostActionMapObjects : public PostAction {
  protected:
    void OnPerform(bool turnReplay) override;
};

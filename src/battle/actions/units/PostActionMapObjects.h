#pragma once
#include "battle/board/PostAction.h"

// Fires, zones and other objects on the board have changed.
class PostActionMapObjects : public PostAction {
  protected:
    void OnPerform(bool turnReplay) override;
};

#pragma once
#include "battle/board/PostAction.h"

// Values of heroes have changed.
class PostActionUpdateStats : public PostAction {
  protected:
    void OnPerform(bool turnReplay) override;
};

#pragma once
#include "battle/board/PostAction.h"

// What has changed about heroes.
class PostActionUpdateStats : public PostAction {
  protected:
    void OnPerform(bool turnReplay) override;
};

#pragma once
#include "battle/board/PostAction.h"

// A hero says something, and nobody waits until it is read.
class PostActionTalk : public PostAction {
  protected:
    void OnPerform(bool turnReplay) override;
};

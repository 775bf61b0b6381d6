#pragma once
#include "battle/board/PostAction.h"

// A hero says something; the battle goes on meanwhile.
class PostActionTalk : public PostAction {
  protected:
    void OnPerform(bool turnReplay) override;
};

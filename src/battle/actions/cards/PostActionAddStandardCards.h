#pragma once
#include "battle/board/PostAction.h"

// Cards come into play that no hero has played. For each the server sends "catalogue id|card's id|hero's id".
class PostActionAddStandardCards : public PostAction {
  protected:
    void OnPerform(bool turnReplay) override;
};

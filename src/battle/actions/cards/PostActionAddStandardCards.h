#pragma once
#include "battle/board/PostAction.h"

// Cards of the catalogue come into play by themselves.
class PostActionAddStandardCards : public PostAction {
  protected:
    void OnPerform(bool turnReplay) override;
};

#pragma once
#include "battle/board/PostAction.h"

// The rules have something to say, one message after another.
class PostActionMessages : public PostAction {
  protected:
    void OnPerform(bool turnReplay) override;

  private:
    engine::Routine ShowAll(Callback done);
};

#pragma once
#include "battle/board/PostAction.h"

// Shows the server's messages about the rules, one after another.
class PostActionMessages : public PostAction {
  protected:
    void OnPerform(bool turnReplay) override;

  private:
    engine::Routine ShowAll(Callback done);
};

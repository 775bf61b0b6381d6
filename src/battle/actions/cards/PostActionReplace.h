#pragma once
#include "battle/board/PostAction.h"

// Cards of the hand or in play have become others.
class PostActionReplace : public PostAction {
  protected:
    void OnPerform(bool turnReplay) override;

  private:
    engine::Routine Replace(Callback done);
};

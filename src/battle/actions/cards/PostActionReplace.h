#pragma once
#include "battle/board/PostAction.h"

// Cards in the hand or in play change, perhaps into other cards. They keep their ids.
class PostActionReplace : public PostAction {
  protected:
    void OnPerform(bool turnReplay) override;

  private:
    engine::Routine Replace(Callback done);
};

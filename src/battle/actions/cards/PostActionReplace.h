#pragma once
#include "battle/board/PostAction.h"

// Other cards replace cards in the hand or in play.
class PostActionReplace : public PostAction {
  protected:
    void OnPerform(bool turnReplay) override;

  private:
    engine::Routine Replace(Callback done);
};

#pragma once
#include "battle/board/PostAction.h"

#include <string>

// A message over the board that an action of the client adds; the server sends none of this kind.
class PostActionMessage : public PostAction {
  public:
    std::string MessageText{};
    float Delay = 0, Duration = 0, DurationBeforeContinue = 0;  // seconds; a Duration of 0 counts as 2

  protected:
    void OnPerform(bool turnReplay) override;

  private:
    engine::Routine Show(Callback done);
};

#pragma once
#include "battle/board/PostAction.h"

#include <string>

// A message over the board, as an action adds it: the server does not tell it by itself.
class PostActionMessage : public PostAction {
  public:
    std::string MessageText{};
    float Delay = 0, Duration = 0, DurationBeforeContinue = 0;  // seconds; no duration: the usual one

  protected:
    void OnPerform(bool turnReplay) override;

  private:
    engine::Routine Show(Callback done);
};

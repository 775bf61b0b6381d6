#pragma once
#include "battle/board/PostAction.h"

#include <string>
#include <vector>

// Cards leave play. The names of those that the server marks with 1 rise over their heroes.
class PostActionExpireCards : public PostAction {
  protected:
    void OnPerform(bool turnReplay) override;

  private:
    engine::Routine ShowRemoved(int32_t heroID, std::vector<std::string> names, Callback done);
};

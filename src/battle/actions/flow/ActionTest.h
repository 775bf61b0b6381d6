#pragma once
#include "battle/board/ClientAction.h"

// A tester's command to a test battle, such as "killAll".
class ActionTest : public ClientAction {
  public:
    static ActionTest* Create(const std::string& actionName);  // send it with SendClientActions
};

#pragma once
#include "battle/board/ClientAction.h"

// A pause, as long as the server says.
class ActionNarrateWait : public ClientAction {
  public:
    void DoReadJSON(const engine::Json& element) override;
    void OnPerform(bool) override {}
};

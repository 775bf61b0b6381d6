#pragma once
#include "battle/board/ClientAction.h"

// A hero changes sides.
class ActionNarrateOwner : public ClientAction {
  public:
    void DoReadJSON(const engine::Json& element) override;
    void OnPerform(bool activeTurn) override;
    void OnSkip(bool activeTurn) override;

  private:
    int32_t _heroID = 0;
    int32_t _ownerID = 0;
};

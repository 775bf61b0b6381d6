#pragma once
#include "battle/board/ClientAction.h"

// Updates what the player owns in the campaign, such as his gold: the battle has changed it. A replayed
// turn updates nothing, since its amounts are old.
class ActionCampaign : public ClientAction {
  public:
    void DoReadJSON(const engine::Json& element) override;
    void OnPerform(bool activeTurn) override;

  private:
    engine::Json _campaignNode{};
};

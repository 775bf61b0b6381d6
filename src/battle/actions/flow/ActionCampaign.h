#pragma once
#include "battle/board/ClientAction.h"

// The battle has changed what the player owns outside of it.
class ActionCampaign : public ClientAction {
  public:
    void DoReadJSON(const engine::Json& element) override;
    void OnPerform(bool activeTurn) override;

  private:
    engine::Json _campaignNode{};
};

#pragma once
#include "battle/actions/choices/PlayerChoice.h"

// After a defeat the player may pay for another try. The next action of this kind tells that his heroes have
// risen.
class ActionRessurect : public ClientAction {
  public:
    bool ShowCampaignCurrency() const override { return true; }
    void DoReadJSON(const engine::Json& element) override;
    void OnPerform(bool activeTurn) override;
    void OnEnded() override;

  private:
    void ShowPrice();
    void ClickOK();
    void Answer(const char* doRessurect);

    int32_t _blockID = 0;
    int32_t _gemCost = -1;
    bool _doRessurect = false;  // true: the heroes have risen
    PlayerChoice _choice{*this};
};

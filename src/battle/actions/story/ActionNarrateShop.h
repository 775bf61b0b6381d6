#pragma once
#include "battle/actions/choices/PlayerChoice.h"
#include "battle/board/BattleBoxes.h"

// A merchant within a battle. His shop opens with the first action of this kind and stays open: each purchase
// is answered by the next action, which brings the new stock. It closes when the player is done.
class ActionNarrateShop : public ClientAction {
  public:
    bool ShowCampaignCurrency() const override { return true; }
    void DoReadJSON(const engine::Json& element) override;
    void OnPerform(bool activeTurn) override;
    void OnContinue(bool activeTurn) override;
    void OnEnded() override;
    float DelayAfter() const override { return 0; }
    void OnDestroyed() override;

  private:
    void ReadCards(const engine::Json& element);
    void AskWhatToBuy();
    void ShowShop();
    void Buy(const BattleBoxes::Purchase& purchase);
    void Leave();
    PlayerChoice::Parameters Answer() const;  // the part that all answers share

    static engine::Ref<ActionNarrateShop> Current;  // the action that handles what the open shop reports

    int32_t _blockID = 0;
    BattleBoxes::Shop _shop{};
    int32_t _buySlot = 0;  // the slot of the purchase that this action confirms; -1: none
    bool _canLeave = true;
    bool _answered = false;
    PlayerChoice _choice{*this};
};

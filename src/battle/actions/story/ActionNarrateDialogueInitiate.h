#pragma once
#include "battle/actions/choices/PlayerChoice.h"

// The player taps the unit that he wants to talk to, or the thing to look at.
class ActionNarrateDialogueInitiate : public ClientAction {
  public:
    void DoReadJSON(const engine::Json& element) override;
    void OnPerform(bool activeTurn) override;
    void OnEnded() override;
    float DelayAfter() const override { return 0; }

  private:
    void AskWhom();

    int32_t _blockID = 0;
    engine::Json _options{};
    PlayerChoice _choice{*this};
};

#pragma once
#include "battle/board/ClientAction.h"
#include "state/codes/HelpTrigger.h"

// Registers help on something that the player meets for the first time.
class ActionTutorial : public ClientAction {
  public:
    void DoReadJSON(const engine::Json& element) override;
    void OnPerform(bool activeTurn) override;
    void OnSkip(bool activeTurn) override;

  private:
    HelpTrigger _tutorial = HelpTrigger::NA;
};

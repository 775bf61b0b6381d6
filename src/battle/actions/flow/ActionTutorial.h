#pragma once
#include "battle/board/ClientAction.h"
#include "state/codes/HelpTrigger.h"

// The player meets something for the first time, and gets help.
class ActionTutorial : public ClientAction {
  public:
    void DoReadJSON(const engine::Json& element) override;
    void OnPerform(bool activeTurn) override;
    void OnSkip(bool activeTurn) override;

  private:
    HelpTrigger _tutorial = HelpTrigger::NA;
};

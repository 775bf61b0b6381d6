#pragma once
#include "battle/board/BattlePanel.h"
#include "battle/board/ClientAction.h"

// A title over the board, such as the name of the place.
class ActionGameMessage : public ClientAction {
  public:
    void DoReadJSON(const engine::Json& element) override;
    void OnPerform(bool activeTurn) override;
    void OnSkip(bool activeTurn) override;

  private:
    void MessageDisplayed() { ActionCompleted(); }

    BattlePanel::Toast _message{};
};

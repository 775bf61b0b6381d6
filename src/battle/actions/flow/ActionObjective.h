#pragma once
#include "battle/board/ClientAction.h"

// What the player has to do now.
class ActionObjective : public ClientAction {
  public:
    void DoReadJSON(const engine::Json& element) override;
    void OnPerform(bool activeTurn) override;
    void OnSkip(bool activeTurn) override;

  private:
    void MessageDisplayed();

    std::string _objective{};
};

#pragma once
#include "battle/board/ClientAction.h"

// Tells the player what he has to do now.
class ActionObjective : public ClientAction {
  public:
    void DoReadJSON(const engine::Json& element) override;
    void OnPerform(bool activeTurn) override;
    void OnSkip(bool activeTurn) override;
    void OnEnded() override;

  private:
    std::string _objective{};
};

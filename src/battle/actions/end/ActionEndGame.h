#pragma once
#include "battle/actions/end/BattleEnding.h"

// The end of a battle in which there is nothing to win.
class ActionEndGame : public BattleEnding {
  public:
    void DoReadJSON(const engine::Json& element) override;

  protected:
    engine::Routine SummarySequence() override;
    void LeaveArea() override;

  private:
    engine::Routine DoExpireGame();

    std::string _reason{};  // why the player leaves the area
};

#pragma once
#include "battle/board/ClientAction.h"
#include "foundation/time/Timer.h"

// Something is closed for a while, and the player sees how long.
class ActionNarrateBlockTimer : public ClientAction {
  public:
    void DoReadJSON(const engine::Json& element) override;
    void OnPerform(bool activeTurn) override;
    void OnEnded() override;

  private:
    std::string _title{}, _text{};
    Timer _lockTimer{};  // runs from the moment when the action is read
};

#pragma once
#include "battle/board/ClientAction.h"
#include "foundation/time/Timer.h"

// Shows a countdown: a part of the story stays closed until it ends.
class ActionNarrateBlockTimer : public ClientAction {
  public:
    void DoReadJSON(const engine::Json& element) override;
    void OnPerform(bool activeTurn) override;
    void OnEnded() override;

  private:
    std::string _title{}, _text{};
    Timer _lockTimer{};  // runs from the moment when the action is read
};

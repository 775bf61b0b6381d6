#pragma once
#include "battle/board/ClientAction.h"

// Sets or removes an option of the battle: with "fixedCam" a story holds the camera still. "freeCam" has no
// effect here: the camera reads it from the reply that loads the battle.
class ActionGameCommand : public ClientAction {
  public:
    void DoReadJSON(const engine::Json& element) override;
    void OnPerform(bool activeTurn) override;
    void OnSkip(bool activeTurn) override;

  private:
    void PerformCommand();

    std::string _command{}, _value{};
};

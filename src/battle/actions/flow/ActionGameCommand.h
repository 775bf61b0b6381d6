#pragma once
#include "battle/board/ClientAction.h"

// Whether the camera may move by itself, and whether the player may move it.
class ActionGameCommand : public ClientAction {
  public:
    void DoReadJSON(const engine::Json& element) override;
    void OnPerform(bool activeTurn) override;
    void OnSkip(bool activeTurn) override;

  private:
    void PerformCommand();

    std::string _command{}, _value{};
};

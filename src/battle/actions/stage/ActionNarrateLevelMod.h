#pragma once
#include "battle/board/ClientAction.h"

// A part of the board changes for good: lights go on, a wall grows.
class ActionNarrateLevelMod : public ClientAction {
  public:
    void DoReadJSON(const engine::Json& element) override;
    void OnPerform(bool activeTurn) override;
    void OnSkip(bool activeTurn) override;

  private:
    std::string _key{}, _value{};
};

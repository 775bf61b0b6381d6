#pragma once
#include "battle/board/ClientAction.h"
#include "foundation/tiles/Coordinate.h"

#include <optional>

// An obstacle breaks, and the way is free.
class ActionNarrateObstacleRemove : public ClientAction {
  public:
    void DoReadJSON(const engine::Json& element) override;
    void OnPerform(bool activeTurn) override;
    void OnEnded() override;

  private:
    std::optional<Coordinate> _pos{};
};

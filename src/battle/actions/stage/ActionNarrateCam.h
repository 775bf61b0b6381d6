#pragma once
#include "battle/board/ClientAction.h"
#include "battle/scene/camera/LevelCameraOrder.h"

// The camera shows a tile, or the player's heroes.
class ActionNarrateCam : public ClientAction {
  public:
    void DoReadJSON(const engine::Json& element) override;
    void OnPerform(bool activeTurn) override;
    void OnSkip(bool activeTurn) override;

  private:
    std::optional<LevelCameraOrder> _camOrder{};  // none for an unknown place
};

#pragma once
#include "battle/board/ClientAction.h"

// Announces the next wave of enemies.
class ActionWavesSpawn : public ClientAction {
  public:
    void DoReadJSON(const engine::Json& element) override;
    void OnPerform(bool activeTurn) override;
    float DelayAfter() const override { return 0; }

  private:
    int32_t _waveNumber = 0;
    std::string _subtitle{};
};

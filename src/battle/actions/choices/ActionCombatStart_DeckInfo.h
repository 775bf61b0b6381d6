#pragma once
#include "battle/board/BattleBoxes.h"
#include "battle/board/ClientAction.h"

// The deck is shuffled before a fight, and filled up if it was too small.
class ActionCombatStart_DeckInfo : public ClientAction {
  public:
    void DoReadJSON(const engine::Json& element) override;
    void OnPerform(bool activeTurn) override;

  private:
    BattleBoxes::Shuffle _deck{};
};

#pragma once
#include "battle/board/BattleStory.h"
#include "battle/board/ClientAction.h"

// A note with pages, which the player reads and puts away.
class ActionNarrateNote : public ClientAction {
  public:
    void DoReadJSON(const engine::Json& element) override;
    void OnPerform(bool activeTurn) override;
    void OnEnded() override;

  private:
    BattleStory::Note _note{};
};

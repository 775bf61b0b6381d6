#pragma once
#include "screens/flow/tutorials/TutorialControllerBattle.h"

// The second battle: select the hero, and walk or sprint.
class TutorialSecondBattle : public TutorialControllerBattle {
  public:
    enum class State { None, Moving, SelectHero };

    // ---- set in the layout ----
    Hint HintSelectHero{}, TextNoteMovement{};

    void DoActivate() override;
    void DoRefresh() override;

  protected:
    void ShowState() override;

  private:
    int32_t _movesWhenTold = 0;
    bool _isFollowed = false;  // the player has followed the note, so it isn't shown again
};
ENUM_NAMES(TutorialSecondBattle::State, None, Moving, SelectHero)

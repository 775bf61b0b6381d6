#pragma once
#include "screens/flow/tutorials/TutorialControllerBattle.h"

// The second battle: select the hero, and walk or sprint.
class TutorialSecondBattle : public TutorialControllerBattle {
  public:
    enum class State { None, Moving, SelectHero };

    // ---- set in the layout ----
    Hint HintSelectHero{}, TextNoteMovement{};

    void DoRefresh() override;

  protected:
    void ShowState() override;
};
ENUM_NAMES(TutorialSecondBattle::State, None, Moving, SelectHero)

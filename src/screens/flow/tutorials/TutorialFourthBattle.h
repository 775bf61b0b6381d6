#pragma once
#include "screens/flow/tutorials/TutorialControllerBattle.h"

// The fourth battle: how an archer moves, who may play which card, and the turns of several heroes.
class TutorialFourthBattle : public TutorialControllerBattle {
  public:
    enum class State { None, MovingRanged, PlayCard, SelectNext, EndTurn };

    // ---- set in the layout ----
    float MoveCamToHeroDelay = 0;  // seconds
    Hint HintSelectNextHero{}, HintEndTurn{}, TextNoteMoveRanged{};
    Part HintTargetEndTurn{};

    void DoActivate() override;
    void DoRefresh() override;
    void HideAndReset() override;
    void OnFrame() override;

  protected:
    void ShowState() override;

  private:
    void Find(State state, const char* logged);
    bool FindNextHero();  // finds a hero who has something left to do
    void ShowCard();
    void ShowNextHero();
    engine::Routine GoToNextHero();  // moves the selection and the camera to that hero

    engine::Ref<GameHero> _targetHero{};
    bool _moveCamToSelectNext = false;  // a batch of actions has just ended
    bool _hasMovedRanged = false;       // the player has followed the note, so it isn't shown again
};
ENUM_NAMES(TutorialFourthBattle::State, None, MovingRanged, PlayCard, SelectNext, EndTurn)

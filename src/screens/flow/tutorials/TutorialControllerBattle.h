#pragma once
#include "battle/scene/choice/BoardChoice.h"
#include "engine/core/Routine.h"
#include "screens/flow/tutorials/TutorialController.h"

class GameHero;
class GUICard;
class TutorialCardInfo;

// Leads through a battle. It looks at the board whenever the player has selected somebody or opened a card,
// and after each batch of actions; while they play nothing is shown.
class TutorialControllerBattle : public TutorialController {
  public:
    bool CanActivate(bool now) const override;
    void DoActivate() override;
    void DoDeactivate() override;
    void OnLateFrame() override;

    virtual void ForceCardRefresh() { Refresh(); }  // cards are displayed
    virtual void HideAndReset() { HideAll(); }      // actions begin
    void HideAll() override;                        // the signs on a card too

  protected:
    void Reset();  // nothing is shown, and nothing waits to be
    // Over somebody or something on the board. The camera goes where it can be tapped, beside the buttons.
    void ShowHeroToSelect(const Hint& hint);  // the first one
    void ShowHintOnBoard(const Hint& hint, engine::Object& over, const std::string& text = {});
    // With the player's first hero, and the enemy who stands next to it.
    static void ShowWithHero(const engine::Object& onBoard);

    // Later the camera goes just so far that the unit is seen.
    engine::Routine MoveCameraTo(engine::Ref<GameHero> hero, float seconds);

    static GameHero* FirstHero();                       // the player's; none when he has none on the board
    static bool HasTarget(const GameHero& hero);        // for a blow that the hero has left
    static bool CanStrikeOrWalk(const GameHero& hero);  // a hero who sprints pays for it
    static bool HasCardToPlay(GameHero& hero);
    static bool IsEndTurnReady();         // nobody has anything left to do
    static TutorialCardInfo* CardInfo();  // the signs on a card

    using Step = BoardChoice::Step;
    BoardChoice::State _choice{};  // for which DoRefresh finds what is due
};

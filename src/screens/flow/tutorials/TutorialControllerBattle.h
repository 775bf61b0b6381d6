#pragma once
#include "battle/board/PathNode.h"
#include "battle/scene/choice/BoardChoice.h"
#include "engine/core/Routine.h"
#include "screens/flow/tutorials/TutorialController.h"

class GameHero;
class GUICard;
class TutorialCardInfo;

// Leads through a battle. It looks at the board when the player selects a unit, a card or a way to walk, and
// after each batch of actions; while actions play, no hints show.
class TutorialControllerBattle : public TutorialController {
  public:
    bool CanActivate(bool now) const override;
    void DoActivate() override;
    void DoDeactivate() override;
    void OnLateFrame() override;

    virtual void ForceCardRefresh() { Refresh(); }  // called when cards are displayed
    // Called when actions begin, and when the tutorial begins and ends.
    virtual void HideAndReset() { HideAll(); }
    void HideAll() override;  // also hides the hints on a card

  protected:
    void Reset();  // hides everything and forgets the states

    // What a pointer at a unit says: `Tap` if a tap does what is asked for now, else "Long Press" and `Press`
    // if a long press does it. An empty text stands for a gesture that the pointer never asks for.
    using Deed = BoardChoice::Deed;
    struct Gestures {
        std::string Tap{}, Press{};
    };
    static std::optional<std::string> WordsFor(const GameHero& unit, Deed deed, const Gestures& words);
    // Asks the player to do this with the unit. The pointer stands over his head, or `at` another place.
    void AskAt(const Hint& pointer, GameHero& unit, Deed deed, const Gestures& words,
               engine::Object* at = nullptr);
    // Asks the player to select this hero. The camera moves until he can be tapped, clear of the buttons, but
    // stays with an enemy whom the player has selected.
    void AskToSelect(const Hint& pointer, GameHero& hero, const std::string& text);
    // Shows the target together with the player's first hero, and an enemy next to the target.
    static void ShowWithHero(const engine::Object& onBoard);

    // After some seconds, moves the camera just far enough to show the unit.
    engine::Routine MoveCameraTo(engine::Ref<GameHero> hero, float seconds);

    static GameHero* FirstHero();                 // the player's first hero; none if none is on the board
    static bool HasTarget(const GameHero& hero);  // whether the hero has both an attack and a target
    static bool CanStrikeOrWalk(GameHero& hero);  // does not count a sprint, which costs the hero armor
    static bool IsSprint(const GameHero& hero, const PathNodePointer& way);
    static bool HasCardToPlay(GameHero& hero);
    static bool IsEndTurnReady();         // whether End Turn glows and can be pressed
    static TutorialCardInfo* CardInfo();  // the object that shows the hints on a card

    using Step = BoardChoice::Step;
    BoardChoice::State _choice{};  // the player's choice on the board, read before each DoRefresh
};

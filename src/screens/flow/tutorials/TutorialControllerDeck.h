#pragma once
#include "screens/flow/tutorials/TutorialController.h"
#include "screens/shared/Lessons.h"

class GUICard;
class PanelDeckManagerEdit;
class ScrollInfinite;
class ServerCard;
class ServerDeck;

// Leads through the deck editor after a battle. The only way from there is Continue, which can be pressed
// when nothing is left to do.
class TutorialControllerDeck : public TutorialController {
  public:
    // ---- set in the layout ----
    Hint HintSelectCard{}, HintClickContinue{};
    Part HintTargetContinue{};

    bool CanActivate(bool now) const override;
    void DoActivate() override;
    void DoDeactivate() override;
    void HideAll() override;  // Continue can't be pressed either

    virtual Lessons::Task FindTask(const ServerDeck& deck) const = 0;  // none: the player could go on at once

    static PanelDeckManagerEdit& Editor();

  protected:
    void ShowContinue();
    static void AllowContinue(bool allow);
    // Points to the first card in sight that the deck can take; the pointer hides while there is none.
    void ShowCard(const ScrollInfinite& list);
    // In each frame: the player may have scrolled that card away. Gives the next one if there has to be one.
    const GUICard* KeepCardInSight(const ScrollInfinite& list);
    virtual bool CanTake(const ServerCard& card) const = 0;

  private:
    bool IsGoal(const GUICard& card, const ScrollInfinite& list) const;

    engine::Ref<GUICard> _targetCard{};
};

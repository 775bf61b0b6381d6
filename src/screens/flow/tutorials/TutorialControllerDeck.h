#pragma once
#include "screens/flow/tutorials/TutorialController.h"
#include "screens/shared/Lessons.h"

class GUICard;
class PanelDeckManagerEdit;
class ScrollInfinite;
class ServerCard;
class ServerDeck;

// Leads through the deck editor after a battle. Continue is the only way out, and is disabled until the task
// is done.
class TutorialControllerDeck : public TutorialController {
  public:
    // ---- set in the layout ----
    Hint HintSelectCard{}, HintClickContinue{};
    Part HintTargetContinue{};

    bool CanActivate(bool now) const override;
    void DoActivate() override;
    void DoDeactivate() override;
    void HideAll() override;  // also disables Continue

    // the task that is left; None: the player can continue at once
    virtual Lessons::Task FindTask(const ServerDeck& deck) const = 0;

    static PanelDeckManagerEdit& Editor();

  protected:
    void ShowContinue();
    static void AllowContinue(bool allow);
    // Points to the first card in sight that the deck can take; the pointer hides while there is none.
    void ShowCard(const ScrollInfinite& list);
    // Call in each frame: if the player has scrolled the card away, points to the next one and returns it.
    const GUICard* KeepCardInSight(const ScrollInfinite& list);
    virtual bool CanTake(const ServerCard& card) const = 0;

  private:
    bool IsGoal(const GUICard& card, const ScrollInfinite& list) const;

    engine::Ref<GUICard> _targetCard{};
};

#pragma once
#include "screens/flow/tutorials/TutorialControllerDeck.h"

// The first visit to the deck editor: the player adds cards until the deck has six, or can take no more. Then
// he can continue, and the pointers still show which cards he can add.
class TutorialFirstDeckManager : public TutorialControllerDeck {
  public:
    enum class State { None, SelectCard, AddCard, ClickContinue };

    // ---- set in the layout ----
    Hint HintClickAddArrow{}, HintCardNumberInDeck{}, HintCardNumberTotal{};
    // On the button that brings back the cards that the deck can take, if a filter or the gear hides them.
    Hint HintChangeFilter{};

    Lessons::Task FindTask(const ServerDeck& deck) const override;
    void DoActivate() override;
    void DoDeactivate() override;
    void DoRefresh() override;
    void OnFrame() override;

  protected:
    void ShowState() override;
    std::string_view ProgressName() const override { return "tut1D"; }
    bool CanTake(const ServerCard& card) const override;

  private:
    void OnCardSelectionChanged();
    State FindCardStep() const;  // ClickContinue if there is no card to add
    Part FindFilter() const;     // the button that shows a hidden card to add, or none
    void ShowAdd();
    void ShowNumberInDeck();  // hidden while the deck has no copy

    State _cardStep = State::None;
    Part _filter{};
    bool _refreshOnUpdate = false;
};
ENUM_NAMES(TutorialFirstDeckManager::State, None, SelectCard, AddCard, ClickContinue)

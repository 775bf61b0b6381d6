#pragma once
#include "screens/flow/tutorials/TutorialControllerDeck.h"

// The first visit to the deck editor: new cards come into the deck until it holds six. Then the
// player can go on, and the pointers stay on what is left to add.
class TutorialFirstDeckManager : public TutorialControllerDeck {
  public:
    enum class State { None, SelectCard, AddCard, ClickContinue };

    // ---- set in the layout ----
    Hint HintClickAddArrow{}, HintCardNumberInDeck{}, HintCardNumberTotal{};
    Hint HintChangeFilter{};  // on the button that hides all that the deck can take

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
    Part FindFilter() const;     // behind which there is one
    void ShowAdd();
    void ShowNumberInDeck();  // once there is a copy

    State _cardStep = State::None;
    Part _filter{};
    bool _refreshOnUpdate = false;
};
ENUM_NAMES(TutorialFirstDeckManager::State, None, SelectCard, AddCard, ClickContinue)

#pragma once
#include "screens/flow/tutorials/TutorialControllerDeck.h"

// The second visit to the deck editor: the player equips his heroes with the gear that he has.
class TutorialSecondDeckManager : public TutorialControllerDeck {
  public:
    enum class State { None, SelectEquipment, SelectSlot, SelectCard, ClickContinue };

    // ---- set in the layout ----
    Hint HintSelectEquipment{}, HintSelectSlot{};

    Lessons::Task FindTask(const ServerDeck& deck) const override;
    void DoActivate() override;
    void DoDeactivate() override;
    void DoRefresh() override;
    void OnFrame() override;

  protected:
    void ShowState() override;
    std::string_view ProgressName() const override { return "tut2D"; }
    bool CanTake(const ServerCard& card) const override;

  private:
    State FindState() const;
    void ShowGearButton();
    void ShowSlot();
    void GoBackToCards();

    int _emptyHero = -1, _emptySlot = -1;  // the first place that can be filled; -1: none
};
ENUM_NAMES(TutorialSecondDeckManager::State, None, SelectEquipment, SelectSlot, SelectCard, ClickContinue)

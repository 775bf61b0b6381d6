#pragma once
#include "battle/actions/choices/CardQuestion.h"

// Before the fight the player may take a card of another member of his clan with him. One action of this kind
// asks him, the next one brings the card.
class ActionCombatStart : public CardQuestion {
  public:
    void DoReadJSON(const engine::Json& element) override;
    void OnPerform(bool activeTurn) override;

  private:
    void ShowSupportSelectScreen();
    void AskWhetherToAskAgain(const std::string& reason);
    void ShowClanMemberList(const engine::Json& clanData);
    static Cards ReadClanCards(const engine::Json& clanData);
    void SelectCard(const CardPointer& card);

    int32_t _blockID = 0;
    int32_t _reinforceUserID = -1;  // the member who helps; 0: none; below 0: the player has not chosen yet
    engine::Json _clanData{};       // none: the server is asked
    CardPointer _reinforceCard{};
    std::string _error{};
};

#pragma once
#include "battle/actions/choices/PlayerChoice.h"
#include "battle/board/BattleBoxes.h"

// The player picks one card of many. The server answers with another action of the same kind; if that action
// brings the picked card, the card comes into play.
class CardQuestion : public ClientAction {
  public:
    void OnEnded() override;

  protected:
    using CardPointer = BattleBoxes::CardPointer;
    using Cards = BattleBoxes::Cards;

    void TakeAnswer(const CardPointer& card);  // null: no card comes into play
    void AskForCard(Callback show);
    void Offer(const BattleBoxes::CardPick& pick, std::function<void(const CardPointer&)> picked);

    PlayerChoice _choice{*this};
    bool _isShown = false;  // a box of this question lies over the board
};

#pragma once
#include "battle/actions/choices/CardQuestion.h"
#include "state/codes/CardCodes.h"

// The player picks a card: of those that the server offers, or of his own cards of one type.
class ActionSelectCard : public CardQuestion {
  public:
    void DoReadJSON(const engine::Json& element) override;
    void OnPerform(bool activeTurn) override;

  private:
    void ReadOffer(const engine::Json& element);
    void ShowSupportSelectScreen();
    Cards OwnCards() const;

    std::string _blockID{};
    bool _isAnswered = false;
    CardPointer _selectedCardToPlay{};  // none: no card comes into play
    BattleBoxes::CardPick _offer{};
    CardMainType _cardMainType = CardMainType::NA;  // offers own cards of this type; NA: the server's list
    CardSubType _cardSubType = CardSubType::NA;
};

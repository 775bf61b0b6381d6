#include "battle/actions/choices/CardQuestion.h"

#include "battle/scene/LevelManager.h"

void CardQuestion::TakeAnswer(const CardPointer& card) {
    if (card) LevelManager::Instance->Table.AddCardToPlay(card);
    ActionCompleted();
}

void CardQuestion::AskForCard(Callback show) {
    _choice.Ask(std::move(show), {.Banner = "Support Selection Failed"});
}

void CardQuestion::Offer(const BattleBoxes::CardPick& pick, std::function<void(const CardPointer&)> picked) {
    if (!_choice.IsOpen()) return;  // the offer has come too late
    _isShown = true;
    BattleBoxes::Instance().PickCard(pick, _choice.Heard([this, picked](const CardPointer& card) {
        _isShown = false;  // the box closes by itself, once it has shown the picked card
        picked(card);
    }));
}

void CardQuestion::OnEnded() {
    if (_isShown) BattleBoxes::Instance().HidePick();
}

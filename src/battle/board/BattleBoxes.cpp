/*
 * Gives each box its answer for a battle without screens. The callbacks all go through
 * AnswerInNextFrame, so a caller must not expect its answer before the call returns.
 */
#include "battle/board/BattleBoxes.h"

#include "battle/board/NextFrame.h"

void BattleBoxes::PickCard(const CardPick& pick, std::function<void(const CardPointer&)> picked) {
    // An empty offer answers with a null card, the same as a skip.
    AnswerInNextFrame(std::move(picked), pick.Offered.empty() ? nullptr : pick.Offered.front());
}

void BattleBoxes::AskClanAgain(const std::string&, std::function<void(bool)> answered) {
    // True would load again, and could repeat without end while loading fails.
    AnswerInNextFrame(std::move(answered), false);
}

void BattleBoxes::Pay(const Price&, std::function<void(bool)> answered) {
    AnswerInNextFrame(std::move(answered), false);
}

void BattleBoxes::ShuffleDeck(const Shuffle&, Callback done) { AnswerInNextFrame(std::move(done)); }

void BattleBoxes::ShowWarIntro(const WarIntro&, Callback done) { AnswerInNextFrame(std::move(done)); }

void BattleBoxes::ShowTips(const std::vector<std::string>&, Callback done) {
    AnswerInNextFrame(std::move(done));
}

void BattleBoxes::ShowShop(const Shop& shop) { AnswerInNextFrame(shop.Done); }

void BattleBoxes::ShowPackCards(const Cards&, Callback done) { AnswerInNextFrame(std::move(done)); }

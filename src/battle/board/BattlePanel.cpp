/*
 * Answers the battle's questions when no screen does. Taps go through the one AnsweredTap, whose
 * wait numbers let a caller end just its own wait, while the other questions use
 * AnswerInNextFrame.
 */
#include "battle/board/BattlePanel.h"

#include "battle/board/NextFrame.h"
#include "cards/CardTable.h"
#include "state/cards/ServerCard.h"

#include <algorithm>
#include <utility>

int32_t BattlePanel::ModalEnable(Callback tapped, float) { return _tap.Begin(std::move(tapped)); }

int32_t BattlePanel::LetRead(Callback read, float seconds) {
    const int32_t wait = ModalEnable(
        [this, read = std::move(read)] {
            // The prompt is hidden first, so that a new one shown by `read` stays.
            ShowClickToContinue(false);
            read();
        },
        std::max(seconds, 0.F));
    ShowClickToContinue(seconds <= 0);
    return wait;
}

void BattlePanel::ModalDisable(int32_t wait) { _tap.End(wait); }

void BattlePanel::DisplayDiscardCards(std::function<void(const Cards&)> chosen, int32_t number,
                                      const Cards& cards) {
    // Clamped at both ends: 3 wanted of 2 cards gives 2, and -1, any number, gives none.
    const auto count = std::min(cards.size(), static_cast<size_t>(std::max(number, 0)));
    AnswerInNextFrame(std::move(chosen), Cards(cards.begin(), cards.begin() + static_cast<ptrdiff_t>(count)));
}

void BattlePanel::ReplayDiscardedCards(const Discard& discard, Callback done) {
    for (const auto& card : discard.Which)
        if (card) CardTable::Instance().RemoveCardFromHand(card->CardID);
    AnswerInNextFrame(std::move(done));
}

void BattlePanel::ShowLoadRewardsRetry(const std::string&, Callback retry) {
    AnswerInNextFrame(std::move(retry));
}

// The way to modify the deck is dropped: the battle simply goes on.
void BattlePanel::ShowContinuePanel(Callback goOn, Callback) { AnswerInNextFrame(std::move(goOn)); }

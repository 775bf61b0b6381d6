/*
 * Logs the discarded cards and has the BattlePanel replay them, taking the player from the last
 * card.
 */
#include "battle/actions/cards/PostActionDiscard.h"

#include "battle/actions/cards/CardChange.h"
#include "battle/actions/log/LogActionCards.h"
#include "battle/actions/reading/ActionTable.h"
#include "battle/board/BattlePanel.h"
#include "state/cards/ServerCard.h"

POST_ACTION("dc", PostActionDiscard);

void PostActionDiscard::OnPerform(bool turnReplay) {
    const RecordList<ServerCard> cards = CardChange::ReadCards(ActionData);
    // Without cards the action must end here, since back() needs at least one.
    if (cards.empty()) return ActionCompleted();
    const int32_t userID = cards.back()->OwnerUserID;
    LogActionCards::RecordDiscardCards(userID, cards);
    // The panel receives the completion, so this method does not complete the action itself.
    BattlePanel::Instance().ReplayDiscardedCards(
        {.UserID = userID, .Which = cards, .IsTurnReplay = turnReplay}, Completion());
}

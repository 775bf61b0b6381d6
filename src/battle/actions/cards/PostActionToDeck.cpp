/*
 * Logs cards that go into a deck and, depending on the action's code, shows them on the battle
 * panel. An empty list ends the action at once.
 */
#include "battle/actions/cards/PostActionToDeck.h"

#include "battle/actions/cards/CardChange.h"
#include "battle/actions/log/LogActionCards.h"
#include "battle/actions/reading/ActionTable.h"
#include "battle/board/BattlePanel.h"
#include "state/cards/ServerCard.h"

POST_ACTION("ddc", PostActionToDeck);
POST_ACTION("dhc", PostActionToDeck);
POST_ACTION("dxc", PostActionToDeck);

void PostActionToDeck::OnPerform(bool turnReplay) {
    const RecordList<ServerCard> cards = CardChange::ReadCards(ActionData);
    if (cards.empty()) return ActionCompleted();
    const std::string_view from = ActionData["t"].View();
    // Without "u" the last card's owner counts; the list is not empty here.
    const int32_t userID = ActionData.Has("u") ? ActionData["u"].Int() : cards.back()->OwnerUserID;
    if (from == "ddc")
        for (const auto& card : cards) BattlePanel::Instance().AddDiscardToDeckCard(card);
    LogActionCards::RecordCardsToDeck(userID, cards);
    // For "dhc" the action stays open until the panel calls the completion.
    if (from != "dhc") return ActionCompleted();
    BattlePanel::Instance().ReplayDiscardedCards(
        {.UserID = userID, .Which = cards, .IsTurnReplay = turnReplay, .ShatterBlue = true}, Completion());
}

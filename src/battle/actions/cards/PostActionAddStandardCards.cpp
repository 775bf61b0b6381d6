/*
 * Puts cards into play straight from the server's texts, each with three numbers that become one
 * ServerCard on the table.
 */
#include "battle/actions/cards/PostActionAddStandardCards.h"

#include "battle/actions/cards/CardChange.h"
#include "battle/actions/reading/ActionTable.h"
#include "battle/scene/LevelManager.h"
#include "state/cards/ServerCard.h"

POST_ACTION("scp", PostActionAddStandardCards);

void PostActionAddStandardCards::OnPerform(bool) {
    for (const engine::Json& text : ActionData.Elements()) {
        const CardChange::Numbers numbers = CardChange::ReadNumbers(text);
        // A damaged text costs only its own card: the rest still come into play, and the action
        // completes in every case.
        if (!numbers || !LevelManager::Instance) continue;
        const auto [realCardID, cardID, heroID] = *numbers;
        LevelManager::Instance->Table.AddCardToPlay(std::make_shared<ServerCard>(realCardID, cardID, heroID));
    }
    ActionCompleted();
}

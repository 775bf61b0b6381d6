/*
 * Swaps cards for the new ones that the data bring, a frame after the action begins. A card whose
 * id is in the hand is replaced there, otherwise in play; one found in neither place is passed
 * over.
 */
#include "battle/actions/cards/PostActionReplace.h"

#include "battle/actions/cards/CardChange.h"
#include "battle/actions/reading/ActionTable.h"
#include "battle/scene/LevelManager.h"
#include "state/cards/ServerCard.h"

POST_ACTION("rc", PostActionReplace);
POST_ACTION("ucc", PostActionReplace);

void PostActionReplace::OnPerform(bool) { engine::StartRoutineFor(*this, Replace(Completion())); }

engine::Routine PostActionReplace::Replace(Callback done) {
    co_await engine::NextFrame();
    for (const auto& card : CardChange::ReadCards(ActionData))
        if (CardChange::IsInHand(card->CardID))
            LevelManager::Instance->Table.ReplaceCardInHand(*card);
        else if (CardChange::InPlay(card->CardID))
            LevelManager::Instance->Table.ReplaceCardInPlay(*card);
    done();
}

/*
 * Reads the deck's size, its required size and the added cards from the action's data, and hands
 * them to the shuffle display along with the callback that completes the action.
 */
#include "battle/actions/choices/ActionCombatStart_DeckInfo.h"

#include "battle/actions/reading/ActionTable.h"
#include "state/cards/ServerCard.h"

BATTLE_ACTION("csds", ActionCombatStart_DeckInfo);

void ActionCombatStart_DeckInfo::DoReadJSON(const engine::Json& element) {
    const engine::Json data = element["data"];
    _deck = {.DeckSize = data["deckSize"].Int(),
             .DeckSizeReq = data["deckSizeReq"].Int(),
             .Added = JSONSerializable::ListFromJSON<ServerCard>(data["cards"])};
}

void ActionCombatStart_DeckInfo::OnPerform(bool) { BattleBoxes::Instance().ShuffleDeck(_deck, Completion()); }

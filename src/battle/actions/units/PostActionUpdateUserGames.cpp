/*
 * Brings the players' data and the spent potions up to date, refreshes the panel and offers help
 * when the deck runs out.
 */
#include "battle/actions/units/PostActionUpdateUserGames.h"

#include "battle/actions/reading/ActionTable.h"
#include "battle/board/BattlePanel.h"
#include "state/battles/ServerGameUser.h"
#include "state/upward/GameView.h"

POST_ACTION("ugs", PostActionUpdateUserGames);

void PostActionUpdateUserGames::OnPerform(bool) {
    ServerGame& game = *ParentAction->Game;
    const auto deckSize = [&] {
        const auto user = game.CurrentUser();
        return user ? user->DeckSize : 0;
    };
    // Must be read before the update, as only the step to 0 counts: 2 to 0 triggers the help, 0 to
    // 0 does not.
    const int32_t former = deckSize();
    game.UpdateUsersFromJSON(ActionData);
    game.UpdateSpentPotionsFromJSON(ParentAction->JSONNode["spent"]);
    BattlePanel::Instance().RefreshUserGamesData();
    if (former > 0 && deckSize() == 0) GameView::Instance().RegisterHelpTrigger(HelpTrigger::OutOfCards);
    ActionCompleted();
}

/*
 * Passes each set of changed values to its hero, then refreshes the selected hero's panel once for
 * all of them.
 */
#include "battle/actions/units/PostActionUpdateStats.h"

#include "battle/actions/reading/ActionTable.h"
#include "battle/board/BattleBoard.h"
#include "battle/board/BattlePanel.h"
#include "battle/figures/units/GameHero.h"

POST_ACTION("hsm", PostActionUpdateStats);

void PostActionUpdateStats::OnPerform(bool) {
    // The guard is inside the loop, so each hero's changes are handled apart from the others'. An
    // ID without a hero is skipped.
    for (const engine::Json& changes : ActionData.Elements())
        engine::Guard("what has changed about a hero", [&] {
            if (GameHero* hero = BattleBoard::Instance().GetHero(changes["id"].Int()))
                hero->UpdateFromShortJSON(changes);
        });
    BattlePanel::Instance().UpdateSelectInfo(false);
    ActionCompleted();
}

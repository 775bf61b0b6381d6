#include "battle/actions/units/PostActionForcedMove.h"

#include "battle/actions/orders/ActionCamera.h"
#include "battle/actions/reading/ActionTable.h"
#include "battle/board/BattleBoard.h"
#include "battle/figures/units/GameHero.h"

POST_ACTION("fmv", PostActionForcedMove);

void PostActionForcedMove::OnPerform(bool) {
    GameHero* hero = BattleBoard::Instance().GetHero(ActionData["hid"].Int());
    if (!hero) return ActionCompleted();
    const Coordinate tile(ActionData["pos"].View());
    ActionCamera::Show({BattleBoard::Instance().TilePosition(tile)});
    hero->DoForcedMove(tile, ActionData["t"].View() == "tp" ? ForcedMove::Teleport : ForcedMove::Knockback,
                       Completion());
}

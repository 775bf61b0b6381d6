/*
 * Moves a hero to the tile in the data by a push or a teleport, with the view turned to the tile
 * first. The action completes when the move is over, or at once if the hero is missing or blocked.
 */
#include "battle/actions/units/PostActionForcedMove.h"

#include "battle/actions/reading/ActionTable.h"
#include "battle/board/BattleBoard.h"
#include "battle/board/CombatTexts.h"
#include "battle/figures/units/GameHero.h"
#include "battle/scene/camera/BoardView.h"
#include "engine/core/Transform.h"

POST_ACTION("fmv", PostActionForcedMove);

namespace {

// Shows "Bump!" before the damage: texts with the same key are shown one after another.
void ShowBump(const GameHero& hero) {
    CombatTexts::Instance().PopupText(hero.GetAnchor().Transform().Position() + glm::vec3(0, 2, 0), "Bump!",
                                      engine::Color(), "H" + std::to_string(hero.HeroID));
}

}  // namespace

void PostActionForcedMove::OnPerform(bool) {
    GameHero* hero = BattleBoard::Instance().GetHero(ActionData["hid"].Int());
    if (!hero) return ActionCompleted();
    const Coordinate tile(ActionData["pos"].View());
    BoardView::Instance().Show(BoardView::Reason::ActionGoesOn, {BattleBoard::Instance().TilePosition(tile)});
    // Anything but "tp" counts as a push. Only a push can end in a bump: a teleport to the hero's
    // own tile still runs as a move.
    const bool isPushed = ActionData["t"].View() != "tp";
    if (isPushed && tile == hero->Pos()) {  // something stands in the hero's way
        ShowBump(*hero);
        return ActionCompleted();
    }
    hero->DoForcedMove(tile, isPushed ? ForcedMove::Knockback : ForcedMove::Teleport, Completion());
}

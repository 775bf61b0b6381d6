/*
 * Has the level remove the hero whose ID is the action's data, and completes when that is done. It
 * happens instantly on request or while the story's screen is black.
 */
#include "battle/actions/units/PostActionDestroy.h"

#include "battle/actions/reading/ActionTable.h"
#include "battle/board/BattleStory.h"
#include "battle/scene/LevelManager.h"

POST_ACTION("ds", PostActionDestroy, [](PostActionDestroy& destroy, const engine::Json& element) {
    destroy.Instant = element["dsins"].Int() == 1;
});

void PostActionDestroy::OnPerform(bool) {
    if (!LevelManager::Instance) return ActionCompleted();
    LevelManager::Instance->DestroyGameHero(ActionData.Int(), Instant || BattleStory::Instance().IsBlack(),
                                            Completion());
}

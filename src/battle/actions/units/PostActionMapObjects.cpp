/*
 * Hands the changed objects to the level, if there is one, and completes without waiting for
 * anything.
 */
#include "battle/actions/units/PostActionMapObjects.h"

#include "battle/actions/reading/ActionTable.h"
#include "battle/scene/LevelManager.h"

POST_ACTION("os", PostActionMapObjects);

void PostActionMapObjects::OnPerform(bool) {
    if (LevelManager::Instance) LevelManager::Instance->RefreshObjects(ActionData, false);
    ActionCompleted();
}

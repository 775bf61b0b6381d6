#include "screens/flow/view/ShownBattleExits.h"

#include "battle/scene/LevelManager.h"
#include "engine/authored/Registry.h"
#include "screens/flow/menu/PanelReady.h"
#include "screens/shared/PanelLoadLevel.h"

AUTHORED(ShownBattleExits, Component);

void ShownBattleExits::LevelLoaded() { PanelLoadLevel::Instance->LevelLoadSucces(); }

void ShownBattleExits::ReloadBattle(int32_t gameID) {
    PanelLoadLevel::Instance->ShowAndLoad_ResyncGame(gameID);
}

void ShownBattleExits::ShowHub() {
    if (PanelReady::Instance) PanelReady::Instance->ShowWhenFree();
}

void ShownBattleExits::NextBattle(int32_t afterGameID) {
    PanelLoadLevel::Instance->ShowAndLoad_NewGameNextInArea(afterGameID);
}

// The next battle follows with the deck as it is.
void ShownBattleExits::EditDeck(int32_t deckID, int32_t afterGameID, const std::vector<int32_t>&) {
    LevelManager::Instance->LeaveToNextLevel(
        [=] { PanelLoadLevel::Instance->ShowAndLoad_NewGameNextInArea(afterGameID, {}, deckID); });
}

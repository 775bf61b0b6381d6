/*
 * Carries out the requests of the battle code by passing each one to the screen that handles it:
 * the loading panel, the campaign map, the war panel, the hub or the deck editor. EditDeck is the
 * only one with a longer path: it leaves the level first and then opens the editor or falls back
 * to NextBattle.
 */
#include "screens/flow/view/ShownBattleExits.h"

#include "battle/scene/LevelManager.h"
#include "engine/authored/Registry.h"
#include "screens/campaign/MapManager.h"
#include "screens/campaign/PanelCampaignMap.h"
#include "screens/collection/PanelDeckManagerEdit.h"
#include "screens/flow/menu/PanelReady.h"
#include "screens/shared/PanelLoadLevel.h"
#include "screens/social/war/PanelWar.h"
#include "state/campaign/ServerCampaign.h"
#include "state/hub/GameManager.h"

using Quillvane::GameManager;

AUTHORED(ShownBattleExits, Component);

void ShownBattleExits::LevelLoaded() { PanelLoadLevel::Instance->LevelLoadSucces(); }

void ShownBattleExits::ReloadBattle(int32_t gameID) {
    PanelLoadLevel::Instance->ShowAndLoad_ResyncGame(gameID);
}

// ---- leaving the board ------------------------------------------------------------------------------------

void ShownBattleExits::ShowMap(bool newAreas) { PanelCampaignMap::Instance->Show(newAreas ? "win" : ""); }

void ShownBattleExits::ShowWar() { PanelWar::Instance->ShowWhenFree(); }

void ShownBattleExits::ShowHub() { PanelReady::Instance->ShowWhenFree(); }

void ShownBattleExits::NextBattle(int32_t afterGameID) {
    PanelLoadLevel::Instance->ShowAndLoad_NewGameNextInArea(afterGameID);
}

// ---- the deck before the next battle ----------------------------------------------------------------------

bool ShownBattleExits::HasDeckEditor() const { return bool(PanelDeckManagerEdit::Instance); }

void ShownBattleExits::EditDeck(int32_t deckID, int32_t afterGameID, const std::vector<int32_t>& heroIDs) {
    // The battle is looked up before the level is left. The lambda captures by value, so it owns
    // copies of the ids and of the hero list, which arrives as a reference and may be gone when
    // the callback runs.
    const auto battle = GameManager::Instance->Battles.Games.Get(afterGameID);
    LevelManager::Instance->LeaveToNextLevel([=, this] {
        // An unknown battle, a missing editor or a deck that the campaign does not have leads
        // straight to the next battle, so the player is not left without a screen.
        if (!battle || !HasDeckEditor() || !GameManager::Campaign()->Decks.Get(deckID))
            return NextBattle(afterGameID);
        PanelDeckManagerEdit& editor = *PanelDeckManagerEdit::Instance;
        editor.SetDeckID(deckID);
        // An empty list is passed as nullopt, not as a list of no heroes; {4, 9} is passed on as
        // it is.
        editor.Show(battle, heroIDs.empty() ? std::nullopt : std::optional(heroIDs));
    });
}

// ---- the map's pictures -----------------------------------------------------------------------------------

void ShownBattleExits::LeaveLand() {
    // Without a map manager there are no pictures to unload, and the call does nothing.
    if (MapManager::Instance) MapManager::Instance->AssetsUnload();
}
void ShownBattleExits::ReadyLand() {
    if (MapManager::Instance) MapManager::Instance->AssetsLoad();
}

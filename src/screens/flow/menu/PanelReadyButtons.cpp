// Where the menu's buttons lead.
#include "engine/app/Loop.h"
#include "engine/render/Window.h"
#include "foundation/look/GameConfig.h"
#include "gui/screens/GUIElementHidden.h"
#include "net/reporting/ErrorReporter.h"
#include "net/session/VaneNetwork.h"
#include "screens/campaign/PanelCampaignMap.h"
#include "screens/flow/documents/ModalTextBox.h"
#include "screens/flow/menu/PanelReady.h"
#include "screens/flow/story/PanelStory.h"
#include "screens/shared/Neighbours.h"
#include "screens/shared/Offers.h"
#include "screens/shared/PanelLoadLevel.h"
#include "state/ads/ServerAds.h"
#include "state/campaign/ServerCampaign.h"
#include "state/hub/GameManager.h"
#include "state/quests/ServerQuests.h"
#include "state/rules/ServerRules.h"

using Quillvane::GameManager;

namespace {

constexpr int32_t FirstArea = 6, FirstDeck = 1;

void Log(const char* action) { ErrorReporter::SendLogAction("menu", action); }

void Open(const engine::Ref<GUIScreen>& screen) {
    if (screen) screen->Show();
}

void TellStoryBeforeFirstBattle() {
    // Captures nothing and finds the loading panel through its Instance, so it does not depend on
    // this menu when the story ends.
    PanelStory::Instance->FinalCallback = [] {
        PanelLoadLevel::Instance->ShowAndLoad_NewGameSingle(FirstArea, FirstDeck);
    };
}

}  // namespace

void PanelReady::ClickCampaign() {
    const ServerCampaign& campaign = *GameManager::Campaign();
    // A running battle is checked first. With game 42 the player returns to 42, whether or not the
    // campaign counts as started. With 0 he gets the map if it has started, else the story.
    if (campaign.CurrentGameID() > 0)
        return PanelLoadLevel::Instance->ShowAndLoad_ExistingGame(campaign.CurrentGameID());
    if (campaign.CampaignStarted) return PanelCampaignMap::Instance->Show("main");
    ClickNewCampaign();
}

void PanelReady::ClickNewCampaign() {
    const int32_t running = GameManager::Campaign()->CurrentGameID();
    ErrorReporter::SendLogAction("main", "clickCmp", {{"cg", std::to_string(running)}});
    // Has to come before the story opens. While a battle runs, the callback is not set here, so
    // that replaying the story does not ask for a second first battle.
    if (running < 1) TellStoryBeforeFirstBattle();
    PanelStory::Instance->ShowWhenFree();
}

void PanelReady::ClickWar() {
    const int32_t running = GameManager::Campaign()->CurrentGameWarID();
    // Goes straight back into the war battle without the war screen. RefreshWar keeps the button
    // open for this case.
    if (running > 0) return PanelLoadLevel::Instance->ShowAndLoad_ExistingGame(running);
    Open(ScreenWar);
}

void PanelReady::ClickDeckManager() {
    Log("clickDecks");
    Open(ScreenDecks);
}
void PanelReady::ClickQuest() {
    Log("clickQuest");
    Open(ScreenQuests);
}
void PanelReady::ClickStore() {
    Log("clickShop");
    Open(ScreenStore);
}
void PanelReady::ClickCrafting() {
    Log("clickCraft");
    Open(ScreenCrafting);
}
void PanelReady::ClickClan() {
    Log("clickClan");
    Open(ScreenClan);
}
void PanelReady::ClickInventory() {
    Log("clickInv");
    Open(ScreenInventory);
}
void PanelReady::ClickRewards() { Open(ScreenRewards); }

void PanelReady::ClickOptions() {
    Log("clickOpts");
    // The check is needed because the screen is dereferenced here; the other screens go through
    // Open, which tests them itself.
    if (ScreenOptions) GUIElementHidden::Visit(GameConfig::Instance->HiddenOptionsGUI, *ScreenOptions);
}

void PanelReady::ClickNews() { ModalTextBox::Instance->Show_ChangeLog(); }

void PanelReady::ClickRewardVideo() { GameManager::Ads()->ShowRewardedVideo("std", {}); }

void PanelReady::ShowWarRanks() {
    const auto& ranking = GameManager::Quests()->WarEventUser;
    // Without a ranking for the player in the war event the click does nothing.
    if (!ranking) return;
    // The rewards come from the rules, apart from the ranking, and are read into it before it is
    // shown.
    ranking->ReadRewardsExternal(GameManager::Rules()->WarRewardsJSON);
    Offers::Instance().ShowRanking(ranking, MainEventScreen.Get());
}

void PanelReady::ShowOwnProfile() {
    Neighbours::Instance().ShowProfile(VaneNetwork::GetUserID(), VaneNetwork::Instance->Username);
}

// ---- the window -------------------------------------------------------------------------------------------

void PanelReady::ClickFullScreen() {
    engine::Window& window = engine::Window::Instance();
    // The wanted state, the opposite of the present one.
    const bool full = !window.IsFullScreen();
    window.SetFullScreen(full);
    // The limit is set on entering full screen; leaving it does not touch the limit.
    if (full) window.SetFrameLimit(60);
    // Asks the window again instead of logging the wanted state, so the log tells what the window
    // reports after the switch.
    engine::LogInfo(std::string("FullScreen: ") + (window.IsFullScreen() ? "True" : "False"));
}

void PanelReady::ClickQuit() { engine::Quit(); }

/*
 * Runs the main menu, which is either waiting for the player's data or showing them. OnShow picks
 * the state: with the data it refreshes the menu, without them it starts a wait that OnFrame and
 * the timer carry on. The wait ends when the hub reports its data and Refresh finds the menu
 * visible and ready. OnStart ties the menu to the state objects, whose events redraw parts of it
 * or ask for the next box. Most Refresh methods copy state into the layout and can be repeated at
 * will.
 */
#include "screens/flow/menu/PanelReady.h"

#include "battle/board/BattleExits.h"
#include "battle/scene/LevelManager.h"
#include "cards/hookins/HookIn.h"
#include "content/AssetBundleManager.h"
#include "engine/authored/Registry.h"
#include "engine/core/OneOnly.h"
#include "engine/device/Device.h"
#include "engine/ui/Label.h"
#include "foundation/device/PanelDB.h"
#include "gui/boxes/MessageBox.h"
#include "gui/buttons/GUIButton.h"
#include "gui/elements/ColorGroup.h"
#include "gui/elements/UIFader.h"
#include "gui/screens/GUIRoot.h"
#include "net/connector/VaneConnector.h"
#include "net/reporting/ErrorReporter.h"
#include "net/session/VaneNetwork.h"
#include "screens/battle/panel/ScreenOfBattle.h"
#include "screens/flow/event/GUIElementEvent.h"
#include "state/ads/ServerAds.h"
#include "state/campaign/ServerCampaign.h"
#include "state/campaign/ServerDeck.h"
#include "state/campaign/ServerReward.h"
#include "state/clan/ServerClan.h"
#include "state/crafting/ServerCrafting.h"
#include "state/hub/GameManager.h"
#include "state/player/ServerUser.h"
#include "state/quests/ServerQuests.h"
#include "state/store/ServerStore.h"
#include "state/war/ServerWar.h"

using Quillvane::GameManager;

AUTHORED(PanelReady, GUIScreen, LoadingPanel, LabelLoading, ButtonLoadAnew, FullMenu, FullMenuFirstTime,
         FullMenuRegular, LabelName, LabelServerInfo, ButtonRaids, LockRaids, ResumeCampaign, ResumeWar,
         ButtonRewards, RewardVideoButton, StarStory, StarWar, StarDecks, StarQuest, StarShop, StarClan,
         StarCraft, StarRewards, NoticeQuestClaim, WarnWar, TimerShop, TimerWar, CurrentEventElement,
         PanelEventFuture, LabelEventFutureTitle, LabelEventFutureTimerTitle, LabelEventFutureTimer,
         PanelProgress, PanelProgressWarRank, PanelProgressWarScore, PanelProgressExplore,
         PanelProgressExploreRank, AnchorPromotionLeft, AnchorPromotionRight, PromotionPriceTag, ScreenWar,
         ScreenDecks, ScreenQuests, ScreenStore, ScreenCrafting, ScreenClan, ScreenRewards, ScreenInventory,
         ScreenOptions, MainEventScreen, LabelAccount, ClickLoadAnew, ClickCampaign, ClickNewCampaign,
         ClickWar, ClickDeckManager, ClickQuest, ClickStore, ClickCrafting, ClickClan, ClickRewards,
         ClickInventory, ClickOptions, ClickNews, ClickRewardVideo, ClickFullScreen, ClickQuit, ShowWarRanks,
         ShowOwnProfile);

engine::Ref<PanelReady> PanelReady::Instance;

namespace {

// Seconds before the loading cover fades in. Data that arrive sooner reset the wait in Refresh, so
// a quick load shows no cover.
constexpr float LoadingCoverDelay = 1;
constexpr double LongLoad = 10;           // seconds
constexpr int32_t StashWorthATrip = 100;  // gold

const GameManager& Hub() { return *GameManager::Instance; }
bool IsReadyToPlay() { return Hub().ReadyToPlay(); }

// The player's cards are only read after the rules and recipes.
const char* WhatIsMissing() {
    // Names the first gap in loading order. The last text is the remainder and checks nothing
    // itself, so call this just while the game is not ready to play.
    return !Hub().RulesLoaded   ? "The rules of the game are not loaded yet."
           : !Hub().CraftLoaded ? "The recipes of the Workshop are not loaded yet."
                                : "Your cards are not loaded yet.";
}

}  // namespace

// ---- opening and closing ----------------------------------------------------------------------------------

bool PanelReady::ShowResourcesBar() const { return ShowResources && Hub().InfoLoaded; }

void PanelReady::OnAwake() {
    // A panel that does not become the instance stops here, so it does not register itself as the
    // running scene either.
    if (!engine::BecomeInstance(*this)) return;
    // These marks stay dark until the state behind them has been read, so the menu does not open
    // with stars that mean nothing.
    for (const Part& part : {ButtonRewards, StarStory, StarWar, StarDecks, StarQuest, StarShop, StarClan,
                             StarCraft, StarRewards, NoticeQuestClaim, PanelEventFuture})
        part->SetActive(false);
    ShowBackButton = true;
    // Paired with RunningScene::Forget in OnDestroyed.
    RunningScene::Use(this);
}

void PanelReady::OnStart() {
    // This is the way out of the loading state: Refresh swaps the cover for the menu once the data
    // are there.
    GameManager::Instance->OnInfoLoaded.Add(this, [this] {
        Refresh();
        RefreshPromotions();
        // A new day may have begun while the player is here.
        if (IsReadyToPlay() && Hub().Messages.GetMessage()) OnShowModalMessage();
    });
    GameManager::Store()->StoreUpdated.Add(this, [this] { OnShowModalMessage(); });
    // The generic parameter pack accepts whatever arguments the event passes and drops them.
    GameManager::Crafting()->CraftingJobUpdated.Add(this, [this](auto&&...) { RefreshCrafting(); });
    ServerAds& ads = *GameManager::Ads();
    // Success and failure share one handler, because it reads the present state of the ads and not
    // the outcome of the request.
    ads.OnJsonUpdateSuccess.Add(this, &PanelReady::RefreshRewardVideoButtonState);
    ads.OnJsonUpdateFail.Add(this, &PanelReady::RefreshRewardVideoButtonState);
    ServerQuests& quests = *GameManager::Quests();
    quests.QuestsUpdated.Add(this, &PanelReady::Refresh);
    quests.EventsUpdated.Add(this, [this] {
        RefreshEvent();
        OnShowModalMessage();
    });
    GameManager::War()->DefenseUpdatesLoadedEvent.Add(this, &PanelReady::OnShowModalMessage);
    // Can light the star but not put it out; RefreshMarkers sets it both ways.
    GameManager::Campaign()->ClanUpdated.Add(this, [this] {
        const ServerCampaign& campaign = *GameManager::Campaign();
        if (campaign.Clan && campaign.Clan->ShowStar(campaign.ClanHeroXP)) StarClan->SetActive(true);
    });
}

void PanelReady::OnShow(bool) {
    _modalsShown = 0;
    const bool ready = IsReadyToPlay();
    ErrorReporter::SendLogAction("main", ready ? "show" : "showLoad");
    LoadingPanel->SetOpacity(0);
    if (ready) {
        Refresh();
        RefreshPromotions();
        OnShowModalMessage();
    } else {
        _loadWaitTime = 0;
        // Must be set before ShowLoading, which measures from it. With a time left from an earlier
        // visit, the button for loading anew would show at once.
        _askedAt = engine::Clock::UnscaledTime();
        ShowLoading();
        FullMenu->SetOpacity(0);
    }
    BattleExits::Instance().ReadyLand();
    // Leaves a battle that is still on the board: else the back button of a screen that opens from the menu
    // would lead to the battle.
    if (ScreenOfBattle()) LevelManager::Instance->LeaveGame([] {});
}

void PanelReady::OnFrame() {
    // A negative value means that no wait is running. The method puts it back to -1 after starting
    // the fade, so the cover fades in once per wait.
    if (_loadWaitTime < 0) return;
    _loadWaitTime += engine::Clock::UnscaledDelta();
    if (_loadWaitTime <= LoadingCoverDelay) return;
    LoadingPanel->Fade(0, 1, 1, false);
    _loadWaitTime = -1;
}

// The data are requested again and again. After ten seconds a button lets the player load the game anew.
void PanelReady::ShowLoading() {
    // If the menu opened without data at second 20, the button appears at the first call after
    // second 30. OnTimerEachSecond repeats the call until the game is ready.
    const bool takesLong = engine::Clock::UnscaledTime() > _askedAt + LongLoad;
    // The conversion to std::string is needed, since two C strings cannot be joined with +.
    LabelLoading->SetText(takesLong ? std::string(WhatIsMissing()) + "\nStill trying..."
                                    : "Loading your cards...");
    ButtonLoadAnew->SetActive(takesLong);
}

void PanelReady::ClickLoadAnew() {
    ButtonLoadAnew->SetActive(false);
    VaneNetwork::StartAgain();
}

void PanelReady::OnHidePre() {
    if (auto* video = RewardVideoButton->Get<engine::Animator>()) video->SetBool("Show", false);
}
// Waits for the opening animation; OnHidePre takes the button away again before the menu closes.
void PanelReady::OnAnimateShowDone() { RefreshRewardVideoButtonState(); }

void PanelReady::ClickBack() {
    MessageBox::Instance->Show("Exit game?", "Do you wish to exit the game?", true, [this] { ClickQuit(); },
                               {}, {.OKButtonLabel = "Exit"});
}

// ---- showing the player's data ----------------------------------------------------------------------------

void PanelReady::Refresh() {
    // Lets the events call this at any time: a hidden menu is left alone, and OnShow catches up
    // when it opens.
    if (!IsVisible() || !IsReadyToPlay()) return;
    const ServerCampaign& campaign = *GameManager::Campaign();
    LabelName->SetText(Hub().UserData ? Hub().UserData->Name : VaneNetwork::Instance->Username);
    LabelServerInfo->Host().SetActive(engine::Device::IsDebugBuild() && PanelDB::IsLogging());
    const std::string& email = VaneNetwork::Instance->Email;
    LabelServerInfo->SetText(VaneNetwork::Instance->Connector->ServerAddress() +
                             (email.empty() ? email : " : " + email));
    // The regular menu also shows for any running battle, which the player can resume there.
    const bool hasBegun =
        campaign.CampaignStarted || campaign.CurrentGameID() > 0 || campaign.CurrentGameWarID() > 0;
    FullMenuFirstTime->SetActive(!hasBegun);
    const SignInKind kind = VaneNetwork::Instance->SignedInBy;
    // A sign-in by neither password nor platform is offered "Use e-mail" instead of "Log out".
    const bool staysOnDevice = kind != SignInKind::password && kind != SignInKind::platform;
    LabelAccount->SetText(staysOnDevice ? "Use e-mail" : "Log out");
    FullMenuRegular->SetActive(hasBegun);
    RefreshBattles();
    RefreshWar();
    RefreshMarkers();
    RefreshEvent();
    RefreshProgress();

    // Read before the cover's opacity is cleared, because the menu's fade below depends on whether
    // the cover was up.
    const bool wasCovered = LoadingPanel->IsVisible();
    LoadingPanel->SetOpacity(0);
    FullMenu->Fade(wasCovered ? 1 : 0, 0.25F, 1, true);
    // Fills the timers now instead of up to a second later.
    OnTimerEachSecond();
    // The bar of currencies is hidden until the player's data are there.
    if (const auto bar = GUIRoot::Instance->ResourcePanel; bar && !bar->IsVisible())
        bar->Fade(0, 0.2F, 0, 1, false);
    // Stops the count in OnFrame, which would otherwise fade the cover in over the finished menu.
    _loadWaitTime = -1;
}

void PanelReady::RefreshBattles() {
    ResumeCampaign->SetActive(GameManager::Campaign()->CurrentGameID() > 0);
    ResumeWar->SetActive(GameManager::Campaign()->CurrentGameWarID() > 0);
}

void PanelReady::RefreshWar() {
    // Both marks are cleared first, so the early returns below leave no old one behind. At most
    // one of them ends up lit.
    StarWar->SetActive(false);
    WarnWar->SetActive(false);
    const ServerCampaign& campaign = *GameManager::Campaign();
    // A running war battle keeps the button open even when raids are not allowed, so that ClickWar
    // can resume it.
    const bool allowed = campaign.RaidAllowed() || campaign.CurrentGameWarID() > 0;
    ButtonRaids->SetInteractable(allowed);
    LockRaids->SetActive(!allowed);
    if (auto* colors = ButtonRaids->Host().Get<ColorGroup>()) colors->SetColor(allowed ? 0 : 1);
    if (!allowed) return;
    ServerWar& war = *GameManager::War();
    // A stash of 100 gold lights the star and skips the card bonus; with 99, or during a war
    // battle, the bonus decides.
    if (war.DefensekStashGold >= StashWorthATrip && campaign.CurrentGameWarID() < 1)
        return StarWar->SetActive(true);
    war.RefreshWarCardBonusInfo();
    StarWar->SetActive(war.WarCardBonusClaimable);
    WarnWar->SetActive(!war.WarCardBonusClaimable && war.WarCardBonusRequireChange);
}

void PanelReady::RefreshMarkers() {
    const ServerCampaign& campaign = *GameManager::Campaign();
    StarDecks->SetActive(std::ranges::any_of(
        campaign.Decks, [](const auto& deck) { return deck.second->NewCards || deck.second->NewEquipment; }));
    const ServerQuests& quests = *GameManager::Quests();
    StarQuest->SetActive(quests.UnclaimedTotal > 0 || quests.DailyRenewed);
    NoticeQuestClaim->SetActive(quests.CanClaimDaily);
    // With no rewards at all any_of gives false, which hides the button along with its star.
    const bool hasReward =
        std::ranges::any_of(campaign.Rewards, [](const auto& reward) { return !reward.second->Claimed; });
    ButtonRewards->SetActive(hasReward);
    StarRewards->SetActive(hasReward);
    StarClan->SetActive(campaign.Clan && campaign.Clan->ShowStar(campaign.ClanHeroXP));
}

void PanelReady::RefreshCrafting() {
    StarCraft->SetActive(std::ranges::any_of(GameManager::Crafting()->Jobs, [](const auto& job) {
        return job.second->Status == ServerCrafting::JobStatus::Done;
    }));
}

void PanelReady::RefreshRewardVideoButtonState() {
    const ServerAds& ads = *GameManager::Ads();
    // The slot is not queried unless the ads are ready. It is the slot that ClickRewardVideo
    // plays.
    const bool ready = ads.Ready, available = ready && ads.VideoSlotAvailable("std");
    if (IsVisible())
        PanelDB::AddLine(
            "ads", fmt::format("RefreshRewardVideoButtonState Ads.Ready={} Ads.VideoSlotAvailable={}", ready,
                               available));
    // Ad events also arrive while the menu is hidden; the visibility check keeps the button away
    // then.
    if (auto* video = RewardVideoButton->Get<engine::Animator>())
        video->SetBool("Show", IsVisible() && available);
}

// Refresh ends by calling this, so a call to Refresh from here would recurse.
void PanelReady::OnTimerEachSecond() {
    if (!IsReadyToPlay()) ShowLoading();
    if (CurrentEventElement) CurrentEventElement->OnTimerEachSecond();
    RefreshBattles();
    RefreshShopTimer();
    RefreshWarTimer();
    RefreshFutureEvent();
}

void PanelReady::AllModalClosed() {
    engine::LogInfo("ALL MODAL CLOSED");
    // Keeps the chain of boxes going: each time the last one closes, the next is looked for after
    // a short delay.
    CallLater(0.2, &PanelReady::OnShowModalMessage);
}

#pragma once
#include "content/LoaderAbove.h"
#include "gui/screens/GUIScreen.h"

#include <vector>

class GUIElementEvent;
class GUIButton;
class HookIn;
class ListItem;
class ServerCraftingJob;
class UIFader;
namespace engine {
class Label;
}

// The main menu: where a signed-in player stands, and where every other screen leads back to. It shows what
// waits for him behind each button, and what has happened since, one box after the other.
class PanelReady : public GUIScreen, public RunningScene {
  public:
    using Part = engine::Ref<engine::Object>;
    using LabelPart = engine::Ref<engine::Label>;
    using Screen = engine::Ref<GUIScreen>;
    static engine::Ref<PanelReady> Instance;

    // ---- set in the layout ----
    engine::Ref<UIFader> LoadingPanel{}, FullMenu{};
    LabelPart LabelLoading{};
    Part ButtonLoadAnew{};                        // once it takes long
    Part FullMenuFirstTime{}, FullMenuRegular{};  // before and after the campaign was started
    LabelPart LabelName{}, LabelServerInfo{};
    engine::Ref<GUIButton> ButtonRaids{};  // colours 0 and 1: open, locked
    Part LockRaids{}, ResumeCampaign{}, ResumeWar{}, ButtonRewards{}, RewardVideoButton{};
    Part StarStory{}, StarWar{}, StarDecks{}, StarQuest{}, StarShop{}, StarClan{}, StarCraft{}, StarRewards{};
    Part NoticeQuestClaim{}, WarnWar{};
    LabelPart TimerShop{}, TimerWar{};  // shown with their parents
    engine::Ref<GUIElementEvent> CurrentEventElement{};
    Part PanelEventFuture{};
    LabelPart LabelEventFutureTitle{}, LabelEventFutureTimerTitle{}, LabelEventFutureTimer{};
    Part PanelProgress{};
    LabelPart PanelProgressWarRank{}, PanelProgressWarScore{}, PanelProgressExplore{},
        PanelProgressExploreRank{};
    Part AnchorPromotionLeft{}, AnchorPromotionRight{};
    engine::Ref<HookIn> PromotionPriceTag{};  // a template; nothing is promoted without a price

    // ---- set in the scene: none leads nowhere ----
    Screen ScreenWar{}, ScreenDecks{}, ScreenQuests{}, ScreenStore{}, ScreenCrafting{}, ScreenClan{},
        ScreenRewards{}, ScreenInventory{}, ScreenOptions{};
    Screen MainEventScreen{};  // takes in the war's ranking

    // ---- buttons (PanelReadyButtons.cpp) ----
    void ClickLoadAnew();
    void ClickCampaign();  // on with the battle that runs, else to the map; before the first battle the story
    void ClickNewCampaign();  // the story once more
    void ClickWar();
    void ClickDeckManager();
    void ClickQuest();
    void ClickStore();
    void ClickCrafting();
    void ClickClan();
    void ClickRewards();
    void ClickInventory();
    void ClickOptions();
    void ClickNews();  // what has changed in the game
    void ClickRewardVideo();
    void ClickFullScreen();
    void ClickQuit();
    void ShowWarRanks();
    void ShowOwnProfile();

    void Refresh();

    bool ShowResourcesBar() const override;
    void OnAwake() override;
    void OnStart() override;
    void OnShow(bool wasVisible) override;
    void OnHidePre() override;
    void OnAnimateShowDone() override;
    void ClickBack() override;
    void OnTimerEachSecond() override;
    void AllModalClosed() override;
    void OnFrame() override;
    void OnDestroyed() override { RunningScene::Forget(*this); }

  private:
    void ShowLoading();
    void RefreshBattles();  // that the player can go on with; the time of one may run out here
    void RefreshWar();
    void RefreshMarkers();
    void RefreshCrafting();
    void RefreshClan();
    void RefreshRewardVideoButtonState();

    // What is on offer, and how far the player has come (PanelReadyNews.cpp).
    void RefreshPromotions();
    void RefreshEvent();
    void RefreshProgress();
    void BuyIAPCardFunction(ListItem& item);
    void BuyIAPDone();
    void RefreshShopTimer();
    void RefreshWarTimer();
    void RefreshFutureEvent();

    // One box after the other (PanelReadyMessages.cpp).
    void OnShowModalMessage();
    bool ShowModalMessage();
    bool ShowEventResult();
    bool ShowMessage();
    bool ShowInterstitial();
    // The game starts anew with it: only from here, when the player uses nothing else, and has read so.
    bool AgreesToNewContent() override;

    float _loadWaitTime = -1;  // seconds since it waits for the player's data; -1: it does not
    double _askedAt = 0;       // for them, in unscaled seconds
    int _modalsShown = 0;      // since the menu was shown
    bool _hasReadOfContent = false;
};

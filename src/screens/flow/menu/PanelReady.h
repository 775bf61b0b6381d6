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

// The main menu, which opens after the sign-in and leads to the other screens. It marks buttons behind which
// something waits for the player, and shows news in boxes, one after the other.
class PanelReady : public GUIScreen, public RunningScene {
  public:
    using Part = engine::Ref<engine::Object>;
    using LabelPart = engine::Ref<engine::Label>;
    using Screen = engine::Ref<GUIScreen>;
    static engine::Ref<PanelReady> Instance;

    // ---- set in the layout ----
    engine::Ref<UIFader> LoadingPanel{}, FullMenu{};
    LabelPart LabelLoading{};
    Part ButtonLoadAnew{};                        // shows when loading takes long
    Part FullMenuFirstTime{}, FullMenuRegular{};  // the menu before and after the start of the campaign
    LabelPart LabelAccount{};                     // of the button that logs out; before the campaign
    LabelPart LabelName{}, LabelServerInfo{};
    engine::Ref<GUIButton> ButtonRaids{};  // colours 0 and 1: open, locked
    Part LockRaids{}, ResumeCampaign{}, ResumeWar{}, ButtonRewards{}, RewardVideoButton{};
    Part StarStory{}, StarWar{}, StarDecks{}, StarQuest{}, StarShop{}, StarClan{}, StarCraft{}, StarRewards{};
    Part NoticeQuestClaim{}, WarnWar{};
    LabelPart TimerShop{}, TimerWar{};  // to hide one, hide its parent
    engine::Ref<GUIElementEvent> CurrentEventElement{};
    Part PanelEventFuture{};
    LabelPart LabelEventFutureTitle{}, LabelEventFutureTimerTitle{}, LabelEventFutureTimer{};
    Part PanelProgress{};
    LabelPart PanelProgressWarRank{}, PanelProgressWarScore{}, PanelProgressExplore{},
        PanelProgressExploreRank{};
    Part AnchorPromotionLeft{}, AnchorPromotionRight{};
    engine::Ref<HookIn> PromotionPriceTag{};  // a template; without it no product is promoted

    // ---- set in the scene: a button without its screen does nothing ----
    Screen ScreenWar{}, ScreenDecks{}, ScreenQuests{}, ScreenStore{}, ScreenCrafting{}, ScreenClan{},
        ScreenRewards{}, ScreenInventory{}, ScreenOptions{};
    Screen MainEventScreen{};  // the screen for the war's ranking

    // ---- buttons (PanelReadyButtons.cpp) ----
    void ClickLoadAnew();
    void ClickCampaign();  // resumes a running battle, else opens the map; before the first battle it tells
                           // the story
    void ClickNewCampaign();  // tells the story; the first battle follows, unless one is running
    void ClickWar();
    void ClickDeckManager();
    void ClickQuest();
    void ClickStore();
    void ClickCrafting();
    void ClickClan();
    void ClickRewards();
    void ClickInventory();
    void ClickOptions();
    void ClickNews();  // opens the list of changes to the game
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
    void RefreshBattles();  // shows which battles can be resumed; one may time out while the menu is open
    void RefreshWar();
    void RefreshMarkers();
    void RefreshCrafting();
    void RefreshRewardVideoButtonState();

    // Offers, events and the player's progress (PanelReadyNews.cpp).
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
    // Whether the game may restart with new content: only if the menu is open without a box, and the player
    // has closed the box that tells him of the new content. If he has not seen that box yet, opens it.
    bool AgreesToNewContent() override;

    float _loadWaitTime = -1;  // seconds waited for the data, until LoadingPanel appears; else -1
    double _askedAt = 0;       // when the menu last opened without the data, in unscaled seconds
    int _modalsShown = 0;      // boxes that have opened since the menu was shown
    bool _hasReadOfContent = false;
};

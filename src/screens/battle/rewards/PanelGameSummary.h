#pragma once
#include "engine/core/Color.h"
#include "engine/core/Routine.h"
#include "gui/screens/GUIScreen.h"
#include "screens/battle/rewards/FinishedBattle.h"
#include "state/battles/ServerGame.h"

#include <deque>
#include <memory>
#include <string>
#include <vector>

class DeckSelectItem;
class DeckSelector;
class GUIButton;
class PanelLoot;
class RewardScreen;
class ServerArea;
class ServerGameUser;
enum class UserStatus;
namespace engine {
class Image;
class Label;
class Sprite;
}  // namespace engine

// The end of a battle: victory or defeat, then the pages of rewards, then the buttons to go on. The last page
// stays visible behind those.
class PanelGameSummary : public GUIScreen {
  public:
    using Part = engine::Ref<engine::Object>;
    using LabelPart = engine::Ref<engine::Label>;
    using Page = engine::Ref<RewardScreen>;
    using Callback = FinishedBattle::Callback;
    static engine::Ref<PanelGameSummary> Instance;

    // ---- set in the layout ----
    Page PanelChest{}, PanelNewHero{}, PanelHeroXP{}, PanelGauntlet{};
    engine::Ref<::PanelLoot> PanelLoot{};
    LabelPart Title{};
    engine::Ref<engine::Image> TitleBanner{};  // glitter rises from its parent after a victory
    Part BackTitle{}, BadgeNoDeath{}, LabelClickToContinue{};
    LabelPart LabelWarScore{};
    engine::Color TextColorWin{}, BannerColorWin{}, TextColorLose{}, BannerColorLose{};
    std::shared_ptr<engine::Sprite> BannerWin{}, BannerLose{};
    Part PanelContinue{}, ContinueDeckEditStar{};
    LabelPart PanelContinueTitle{};
    engine::Ref<GUIButton> ContinueButton{}, ContinueDeckEditButton{}, ContinueDeckSwitchButton{};
    engine::Ref<GUIButton> LeaveButton{};      // leads to the map instead of the next battle
    engine::Ref<GUIScreen> PanelDeckSelect{};  // for choosing another deck for the next battle
    engine::Ref<DeckSelector> SwitchDeckSelector{};
    LabelPart SwitchDeckSelectorText{};

    // Sets the rewards of the battle on the board; call it before the screen shows. `completed` is called
    // once the player has seen them.
    void SetRewardsJSON(Callback completed, const engine::Json& claim);
    std::shared_ptr<ServerGame> Game() const { return _game; }  // none after the battle was left
    bool HasBattle() const;  // whether the battle is still on the board, even behind another screen
    // The battle's id while the loot page is the last page that was shown, as a premium account may unlock a
    // card on it. Else, and when the player has left both the summary and the battle, -1.
    int32_t GetGameIDForPremium() const;

    void ShowRewards(float delay = 0.5F);  // starts with the first page
    void ReplayWin();  // for developers: shows the rewards again, as after a victory or a defeat
    void ReplayDefeat();

    void ClickContinue();
    void ClickContinueDeck();
    void ClickContinueDeckSwitch();
    void ClickLeave();
    void ClickBuyPremium();

    void OnAwake() override;
    void OnStart() override;
    bool ShowResourcesBar() const override;
    void OnShow(bool wasVisible) override;
    void OnHide(bool wasVisible) override;
    // None: most pages play a piece of their own, and the screen's music follows after that.
    std::optional<::Music> GetMusic() const override { return {}; }

  private:
    using Way = ServerGame::AfterGameActions;

    engine::Routine PresentRewards(float delay);
    void HideParts();
    void ReadClaim();
    void ShowOutcome(UserStatus status);
    void ShowWarScore();
    void ShowNextScreen();
    void EndRewards();
    void Replay(UserStatus outcome);

    // PanelGameSummaryContinue.cpp
    void RefreshContinuePanel();
    std::string ContinueTitle() const;
    void RefreshDeckButtons();
    bool AllowModifyDeck() const;

    // PanelGameSummaryDeck.cpp
    std::shared_ptr<ServerArea> Area() const;  // or none
    bool AllowSwitchDeck() const;
    void ClickDeck(const DeckSelectItem& item);

    int32_t GameID() const;
    engine::Json Claim() const { return _finished.Claim(GameID()); }
    std::shared_ptr<ServerGameUser> Player() const;
    bool HasWon() const;
    void Log(const std::string& action) const;

    std::shared_ptr<ServerGame> _game{};
    FinishedBattle _finished{};
    engine::RoutineHandle _presentation{};
    std::deque<Page> _rewardScreens{};  // the pages that are still to come
    Page _lastRewardScreen{};
    Way _continueAction = Way::None;  // None: to the main menu
    std::vector<int32_t> _heroIDs{};  // the heroes who fought
};

#pragma once
#include "engine/core/Routine.h"
#include "engine/sound/Sound.h"
#include "foundation/records/JSONSerializable.h"
#include "screens/battle/rewards/RewardScreen.h"

#include <memory>
#include <string>
#include <vector>

class GUICard;
class ServerCard;
class WarCounter;
namespace engine {
class LayoutGroup;
}

// The loot of a victory: money that counts up, cards that the player turns over, and in the end what a whole
// area or a raid brings. Stays behind the continue panel.
//
// Its source files: PanelLoot (what there is, and the cards to turn), PanelLootArea (what comes by itself).
class PanelLoot : public RewardScreen {
  public:
    using Part = engine::Ref<engine::Object>;
    using Clip = std::shared_ptr<engine::Sound>;
    using Cards = RecordList<ServerCard>;

    // ---- set in the layout ----
    Part PopupTemplate{}, PopupPlace{};
    Clip IntroMusic{}, AreaRewardFanfare{}, AreaRewardRevealSound{};
    engine::Ref<engine::LayoutGroup> LootRow{}, AreaRow{};  // the first makes room for the second
    Part AnchorGold{};
    std::vector<Part> AnchorRewards{}, AnchorRewards2{}, AnchorAreaRewards{};  // the second: resources
    Part PanelScreenClick{};  // catches taps until everything is turned over
    Part CardGlow{};          // stands in space, behind the gold
    Part GoldHeap{};          // on its face
    Part LockImage{};         // on the back of a locked card
    Part LockInformation{};   // on the card, once it is turned
    float DelayCardCounter = 0.4F, TextDelay = 2, ResourceCardInterval = 0.4F;  // seconds
    engine::Ref<WarCounter> WarCounterOwn{}, WarCounterOpponent{};

    static int32_t MainReward(const engine::Json& claim);  // gold, or a raid's war tokens

    void Click();       // turns the next card over
    void BuyPremium();  // the player has it now: the locked card is his
    void OnNews() override;
    void Hide() override;

  protected:
    bool ShouldShow() override;
    void DoShow() override;

  private:
    void ReadClaim();
    void ReadLoot(const engine::Json& rewards);
    void Reset();
    void ShowMoney();
    void ShowLoot();
    void AskForVideo();
    void UnlockCard();
    void ShowText();
    bool IsLocked(size_t card) const { return _cardLocked && card + 1 == _rewardCardsData.size(); }
    void Flare(GUICard& card, float delay) const;

    // PanelLootArea.cpp
    void CountMoney();
    float FittingScale(const engine::LayoutGroup& row, float largest) const;
    void CenterLootRow();
    void MakeRoomForArea();
    engine::Routine ShowResources();
    engine::Routine ShowWarCounters();
    engine::Routine ShowAreaRewards();
    void AnnounceArea();
    void ShowAreaCard(size_t index);

    bool _isRaid = false;
    int32_t _mainReward = 0;
    Cards _rewardCardsData{}, _resourceCardsData{}, _areaCardsData{};
    engine::Ref<GUICard> _goldCard{};
    std::vector<engine::Ref<GUICard>> _rewardCards{};
    size_t _revealed = 0;
    bool _cardLocked = false, _allowUnlockAd = false;  // the last of them; a video may open it
    bool _areaCardsRevealed = false;
    Part _currentLockImage{};
};

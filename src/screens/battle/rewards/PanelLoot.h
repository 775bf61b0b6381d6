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

// The loot of a victory: money that counts up, cards that the player turns over, and at last the rewards of a
// finished area or a raid. Stays visible behind the continue buttons.
//
// Its source files: PanelLoot (reading the loot, and the cards to turn over), PanelLootArea (the rewards that
// need no tap).
class PanelLoot : public RewardScreen {
  public:
    using Part = engine::Ref<engine::Object>;
    using Clip = std::shared_ptr<engine::Sound>;
    using Cards = RecordList<ServerCard>;

    // ---- set in the layout ----
    Part PopupTemplate{}, PopupPlace{};
    Clip IntroMusic{}, AreaRewardFanfare{}, AreaRewardRevealSound{};
    engine::Ref<engine::LayoutGroup> LootRow{}, AreaRow{};  // LootRow makes room for AreaRow
    Part AnchorGold{};
    // AnchorRewards2: for resources
    std::vector<Part> AnchorRewards{}, AnchorRewards2{}, AnchorAreaRewards{};
    Part PanelScreenClick{};  // catches taps until all rewards are shown
    Part CardGlow{};          // a 3D effect behind the card with the gold or the war tokens
    Part GoldHeap{};          // copied onto the gold card's face
    Part LockImage{};         // on the back of a locked card
    Part LockInformation{};   // on the face of a locked card
    float DelayCardCounter = 0.4F, TextDelay = 2, ResourceCardInterval = 0.4F;  // seconds
    engine::Ref<WarCounter> WarCounterOwn{}, WarCounterOpponent{};

    static int32_t MainReward(const engine::Json& claim);  // gold, or a raid's war tokens

    void Click();       // turns the next card over; if none is left, shows the rewards of the area or raid
    void BuyPremium();  // call after the purchase: unlocks the locked card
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
    bool _cardLocked = false, _allowUnlockAd = false;  // the last card is locked; a video may unlock it
    bool _areaCardsRevealed = false;
    Part _currentLockImage{};
};

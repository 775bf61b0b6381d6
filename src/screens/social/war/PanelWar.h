#pragma once
#include "foundation/time/GrowingPause.h"
#include "foundation/time/Timer.h"
#include "gui/screens/GUIScreen.h"
#include "screens/social/war/WarKeep.h"

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

class AwaitedList;
class DeckSelectItem;
class DeckSelector;
class GUIButton;
class GUICounter;
class GUIParticleEmmitter;
class Opponent;
class VanePackage;
namespace engine {
class Label;
}

// The weekly war of the clans: the player's rank, the opponents he can raid, and his keep, which others raid.
class PanelWar : public GUIScreen, public WarKeep::Screen {
  public:
    using Part = engine::Ref<engine::Object>;
    using LabelPart = engine::Ref<engine::Label>;
    using ScreenPart = engine::Ref<GUIScreen>;
    enum class DeckSelectTypes { DeckForPlay, DeckForDefense };
    static engine::Ref<PanelWar> Instance;

    // ---- set in the layout, together with the parts of `WarKeep::Screen` ----
    ScreenPart PanelWarMain{}, PanelRankList{}, PanelOpponentSelect{}, PanelDeckSelect{};
    LabelPart RankCounterLabel{}, ScoreCounterLabel{}, AttacksCounterLabel{}, DefensesCounterLabel{};
    engine::Ref<GUICounter> StashCounter{};
    Part StashLabelContainer{};
    engine::Ref<GUIParticleEmmitter> StashParticles{};
    engine::Ref<GUIButton> StashButton{};
    LabelPart StashAltTextLabel{};  // shown while the stash is empty
    LabelPart LabelAttacks{}, LabelAttacksTimer{}, LabelNoRestock{};
    Part ButtonAttack{}, ButtonRestock{}, ButtonTestRaid{};
    engine::Ref<Opponent> OpponentTemplate{};
    Part OpponentList{};
    engine::Ref<AwaitedList> AwaitedOpponents{};
    engine::Ref<engine::Animator> OpponentAnimator{};
    LabelPart RedrawGemLabel{}, LabelOthers{};  // the price of new opponents, and the time until free ones
    engine::Ref<::DeckSelector> DeckSelector{};
    LabelPart DeckSelectText{};

    // ---- the main view ----
    void ShowMain();
    void RefreshStatsPanel();
    void ClickRankList();
    void ClickRaidDefenses();

    // ---- raids (PanelWarRaids.cpp) ----
    void ClickAttack();  // without rations, offers to buy some
    void ClickRedraw();
    void ClickOpponent(int32_t userID);
    void SelectDeckForTest(int32_t userID);  // a test raid costs no ration and changes no rank
    void ClickDeck(const DeckSelectItem& deck);

    // ---- the player's keep ----
    void ClickDefenseDeck() override;
    void ClickDefenseStash();
    void SaveAndSelectDeckForTestRaidOnSelf();

    void OnAwake() override;
    void OnStart() override;
    void OnShow(bool wasVisible) override;
    void OnChildShow(GUIScreen& child) override;
    void OnTimerEachSecond() override;
    void OnNews() override;

  private:
    using PackagePointer = std::shared_ptr<VanePackage>;
    // Expires when its request is answered or cancelled.
    using UnderWay = std::weak_ptr<const bool>;

    void RefreshRations();
    void OfferRationRefill();
    void BuyRationRefill(const std::string& kind, int32_t value, int32_t cost);
    void RefillReceived();

    bool AreScoutsOut() const;  // whether the list of opponents is loading or still being revealed
    bool MayFind() const;
    void FindOpponents(bool paid);
    void OpponentsReceived(VanePackage& reply);
    void OpponentsReceivedError(const VanePackage& failed);
    engine::Routine RevealOpponents(PackagePointer reply);
    void ListOpponents(const engine::Json& found);
    void ShowOpponents(bool show);
    void EnableRedraw(bool enabled) const;
    void RefreshOthers() const;
    void ForgetOpponent();
    void SelectDeck(DeckSelectTypes use, const std::string& heading);
    void ChangeDefenseDeck(int32_t deckID);

    int32_t _currentOpponentID = -1;
    DeckSelectTypes _currentDeckSelectType = DeckSelectTypes::DeckForPlay;
    bool _currentRaidTest = false;
    Timer _opponentTimer{};  // while it runs, only gems bring new opponents
    GrowingPause _foundNobody{2, 60};
    double _opponentStartTime = -1;  // in unscaled seconds; the opponents are revealed 0.5 s later or more
    engine::RoutineHandle _revealing{};
    UnderWay _loadingOpponents{}, _refilling{};

    WarKeep _keep{*this};
};

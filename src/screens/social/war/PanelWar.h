#pragma once
#include "gui/screens/GUIScreen.h"
#include "screens/social/war/OpponentSearch.h"
#include "screens/social/war/WarKeep.h"

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

class DeckSelectItem;
class DeckSelector;
class GUIButton;
class GUICounter;
class GUIParticleEmmitter;
class VanePackage;
namespace engine {
class Label;
}

// The weekly war of the clans: the player's rank, the opponents he can raid, and his keep, which others raid.
class PanelWar : public GUIScreen, public OpponentSearch::Screen, public WarKeep::Screen {
  public:
    using Part = engine::Ref<engine::Object>;
    using LabelPart = engine::Ref<engine::Label>;
    using ScreenPart = engine::Ref<GUIScreen>;
    enum class DeckSelectTypes { DeckForPlay, DeckForDefense };
    static engine::Ref<PanelWar> Instance;

    // ---- set in the layout, together with the parts of `OpponentSearch::Screen` and `WarKeep::Screen` ----
    ScreenPart PanelWarMain{}, PanelRankList{}, PanelOpponentSelect{}, PanelDeckSelect{};
    LabelPart RankCounterLabel{}, ScoreCounterLabel{}, AttacksCounterLabel{}, DefensesCounterLabel{};
    engine::Ref<GUICounter> StashCounter{};
    Part StashLabelContainer{};
    engine::Ref<GUIParticleEmmitter> StashParticles{};
    engine::Ref<GUIButton> StashButton{};
    LabelPart StashAltTextLabel{};  // shown while the stash is empty
    LabelPart LabelAttacks{}, LabelAttacksTimer{}, LabelNoRestock{};
    Part ButtonAttack{}, ButtonRestock{}, ButtonTestRaid{};
    engine::Ref<::DeckSelector> DeckSelector{};
    LabelPart DeckSelectText{};

    // ---- the main view ----
    void ShowMain();
    void RefreshStatsPanel();
    void ClickRankList();
    void ClickRaidDefenses();

    // ---- raids (PanelWarRaids.cpp) ----
    void ClickAttack();  // without rations, offers to buy some
    void ClickRedraw() { _search.Redraw(); }
    void ClickOpponent(int32_t userID) override;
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

    void ForgetOpponent() override;
    void SelectDeck(DeckSelectTypes use, const std::string& heading);
    void ChangeDefenseDeck(int32_t deckID);

    int32_t _currentOpponentID = -1;
    DeckSelectTypes _currentDeckSelectType = DeckSelectTypes::DeckForPlay;
    bool _currentRaidTest = false;
    UnderWay _refilling{};

    OpponentSearch _search{*this, *this};
    WarKeep _keep{*this};
};

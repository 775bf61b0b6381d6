#pragma once
#include "foundation/time/GrowingPause.h"
#include "foundation/time/Timer.h"
#include "gui/screens/GUIScreen.h"
#include "net/package/OrderKind.h"
#include "state/codes/CardCodes.h"

#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <vector>

class AwaitedList;
class DeckSelectItem;
class DeckSelector;
class GUIButton;
class GUICard;
class GUICounter;
class GUIParticleEmmitter;
class ListItem;
class Opponent;
class ServerCard;
class VanePackage;
namespace engine {
class Label;
}

// The weekly war of the clans: the player's rank, the opponents he can raid, and his keep, which others raid.
class PanelWar : public GUIScreen {
  public:
    using Part = engine::Ref<engine::Object>;
    using LabelPart = engine::Ref<engine::Label>;
    using Screen = engine::Ref<GUIScreen>;
    enum class DeckSelectTypes { DeckForPlay, DeckForDefense };
    static engine::Ref<PanelWar> Instance;

    // ---- set in the layout ----
    Screen PanelWarMain{}, PanelRankList{}, PanelOpponentSelect{}, PanelDeckSelect{};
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
    engine::Ref<DeckSelectItem> DefenseDeckTemplate{};
    Part DefenseDeckAnchor{}, AnchorWarCardLevel{};
    std::vector<Part> AnchorWarCardMods{};  // places of defending cards; a battlefield may have fewer
    Part ShadowBottom{};                    // shown if the battlefield has several places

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

    // ---- the player's keep (PanelWarDefense.cpp) ----
    void RefreshDefenseDeck();
    void RefreshDefenseCards(bool animate);
    void ClickDefenseDeck();
    void ClickDefenseStash();
    void SaveAndSelectDeckForTestRaidOnSelf();

    void OnAwake() override;
    void OnStart() override;
    void OnShow(bool wasVisible) override;
    void OnChildShow(GUIScreen& child) override;
    void OnTimerEachSecond() override;
    void OnNews() override;

  private:
    using CardPointer = std::shared_ptr<ServerCard>;
    using PackagePointer = std::shared_ptr<VanePackage>;
    // Expires when its request is answered or cancelled.
    using UnderWay = std::weak_ptr<const bool>;

    static PackagePointer MakeRequest(const char* type, OrderKind kind);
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

    void MakeEmptyCards();
    void MakeDefenseWidgets();
    CardPointer CardOrEmpty(int32_t cardID, DetailedCardType type) const;
    bool ShowDefenseCard(GUICard& widget, const CardPointer& card, int slot, bool animate) const;
    void ClickCardWarLevel();
    void ClickCardWarMod(int slot);
    void SelectNewWarLevel(const GUICard& card);
    void SelectNewWarMod(int slot, const GUICard& card);
    static void UpdateWarModCardInfo(int slot, ListItem& item);
    static void SaveDefenseSetup();
    bool TryClaimDefenseBonus(GUICard& defenseCard);

    int32_t _currentOpponentID = -1;
    DeckSelectTypes _currentDeckSelectType = DeckSelectTypes::DeckForPlay;
    bool _currentRaidTest = false;
    Timer _opponentTimer{};  // while it runs, only gems bring new opponents
    GrowingPause _foundNobody{2, 60};
    double _opponentStartTime = -1;  // in unscaled seconds; the opponents are revealed 0.5 s later or more
    engine::RoutineHandle _revealing{};
    UnderWay _loadingOpponents{}, _refilling{};

    bool _initialized = false;                                // the widgets of the keep have been made
    std::map<DetailedCardType, CardPointer> _warCardtypes{};  // the cards shown in empty places
    engine::Ref<DeckSelectItem> _defenseDeck{};
    engine::Ref<GUICard> _warCardLevel{};
    std::vector<engine::Ref<GUICard>> _warCardMods{};
};

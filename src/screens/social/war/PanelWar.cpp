#include "screens/social/war/PanelWar.h"

#include "engine/authored/Registry.h"
#include "engine/core/OneOnly.h"
#include "engine/ui/Label.h"
#include "foundation/sound/SoundConfig.h"
#include "foundation/text/Util.h"
#include "gui/buttons/GUIButton.h"
#include "gui/counters/GUICounter.h"
#include "gui/counters/InfoBarCampaign.h"
#include "gui/lists/AwaitedList.h"
#include "gui/particles/GUIParticleEmmitter.h"
#include "net/connector/VaneConnector.h"
#include "net/package/NetRollback.h"
#include "net/package/VanePackage.h"
#include "net/session/VaneNetwork.h"
#include "screens/shared/DeckSelectItem.h"
#include "screens/shared/DeckSelector.h"
#include "screens/shared/Offers.h"
#include "screens/shared/OpenBattle.h"
#include "screens/social/war/ModalRaidsPanel.h"
#include "screens/social/war/Opponent.h"
#include "screens/social/war/WarRequest.h"
#include "state/campaign/ServerCampaign.h"
#include "state/hub/GameManager.h"
#include "state/quests/ServerQuests.h"
#include "state/rules/ServerRules.h"
#include "state/war/ServerWar.h"

AUTHORED(PanelWar, GUIScreen, PanelWarMain, PanelRankList, PanelOpponentSelect, PanelDeckSelect,
         RankCounterLabel, ScoreCounterLabel, AttacksCounterLabel, DefensesCounterLabel, StashCounter,
         StashLabelContainer, StashParticles, StashButton, StashAltTextLabel, LabelAttacks, LabelAttacksTimer,
         LabelNoRestock, ButtonAttack, ButtonRestock, ButtonTestRaid, OpponentTemplate, OpponentList,
         AwaitedOpponents, OpponentAnimator, RedrawGemLabel, LabelOthers, DeckSelector, DeckSelectText,
         DefenseDeckTemplate, DefenseDeckAnchor, AnchorWarCardLevel, AnchorWarCardMods, ShadowBottom,
         ClickRankList, ClickRaidDefenses, ClickAttack, ClickRedraw, ClickDefenseStash,
         SaveAndSelectDeckForTestRaidOnSelf);

engine::Ref<PanelWar> PanelWar::Instance;

using Quillvane::GameManager;

namespace {

constexpr const char* WarIcon = "<sprite name=\"war\" color=#FFD636FF>";

std::string Wins(int32_t wins) { return Util::ToGUI(wins) + "\n<size=-20>Wins"; }

}  // namespace

void PanelWar::OnAwake() { engine::BecomeInstance(*this); }

void PanelWar::OnStart() {
    DeckSelector->Init([this](const DeckSelectItem& deck) { ClickDeck(deck); });
    GameManager::War()->DefenseUpdatesLoadedEvent.Add(this, &PanelWar::OnNews);
    GameManager::War()->DefenseTempUpdated.Add(this, [this] { _keep.Refresh(); });
}

void PanelWar::OnNews() {
    if (IsVisible()) RefreshStatsPanel();
}

void PanelWar::OnShow(bool) { ShowMain(); }

void PanelWar::OnChildShow(GUIScreen& child) {
    if (PanelWarMain == &child) ShowMain();
}

// ---- the main view ----------------------------------------------------------------------------------------

void PanelWar::ShowMain() {
    RefreshStatsPanel();
    _keep.Show();
    ButtonTestRaid->SetActive(GameManager::Rules()->War_AllowTestRaid);
    _currentOpponentID = -1;
}

void PanelWar::RefreshStatsPanel() {
    const ServerQuestEvent* ranking = GameManager::Quests()->WarEventUser.get();
    const int32_t rank = ranking ? ranking->RankShow : -1, score = ranking ? ranking->ScoreTotal : 0;
    RankCounterLabel->SetText(rank < 0 ? "Not\nRanked" : "#" + Util::ToGUI(rank));
    ScoreCounterLabel->SetText(score < 1 ? "-" : WarIcon + Util::ToGUI(score));

    const ServerWar& war = *GameManager::War();
    AttacksCounterLabel->SetText(Wins(war.AttackWins));
    DefensesCounterLabel->SetText(Wins(war.DefenseWins));
    const bool hasStash = war.DefensekStashGold > 0;
    StashCounter->SetValue(war.DefensekStashGold);
    StashLabelContainer->SetActive(hasStash);
    StashParticles->EmitEnabled = hasStash;
    StashButton->SetInteractable(hasStash);
    StashAltTextLabel->Host().SetActive(!hasStash);
}

void PanelWar::OnTimerEachSecond() {
    RefreshRations();
    _search.Tick(PanelOpponentSelect->IsVisible());
}

void PanelWar::RefreshRations() {
    ServerCampaign& campaign = *GameManager::Campaign();
    TimeResource& rations = campaign.TimePointsWar;
    const bool none = rations.Points() < 1;
    const auto redIfNone = [none](const std::string& text) {
        return none ? "<#900>" + text + "</color>" : text;
    };
    LabelAttacks->SetText(redIfNone(fmt::format("{}/{}", rations.Points(), rations.PointsMax)));
    std::string cost = redIfNone("Cost: 1");
    if (rations.Points() != rations.PointsMax)
        cost += "\n<#D2C7B8FF><size=-5>" +
                Util::SecondsToString(rations.Remaining(), 10, ":", Util::TimeStringUnit::None);
    LabelAttacksTimer->SetText(cost);

    TimeResource& refills = campaign.TimePointsWarRefresh;
    const bool noRefill = refills.Points() < 1;
    ButtonAttack->SetActive(!none);
    ButtonRestock->SetActive(none && !noRefill);
    LabelNoRestock->Host().SetActive(none && noRefill);
    LabelNoRestock->SetText("Maximum of\n" + std::to_string(refills.PointsMax) +
                            " refills per\nday reached.");
}

// ---- ranking, and raids on the player's keep --------------------------------------------------------------

void PanelWar::ClickRankList() {
    const auto& ranking = GameManager::Quests()->WarEventUser;
    if (!ranking) return;
    ranking->ReadRewardsExternal(GameManager::Rules()->WarRewardsJSON);
    Offers::Instance().ShowRanking(ranking, PanelRankList.Get());
}

void PanelWar::ClickRaidDefenses() { ModalRaidsPanel::Instance->Show(ModalRaidsPanel::ShowType::Defenses); }

// ---- the player's keep ------------------------------------------------------------------------------------

void PanelWar::ClickDefenseDeck() {
    engine::LogInfo("CLICKED DEFENSE DECK");
    SelectDeck(DeckSelectTypes::DeckForDefense,
               "Select Defense Deck\n<size=-15>Any raiders will have to defeat the heroes in your chosen "
               "deck.</size>");
}

void PanelWar::ChangeDefenseDeck(int32_t deckID) {
    GameManager::War()->SaveDefenseDeck(deckID);
    PanelDeckSelect->ClickBack();  // leaves only this screen: a box that lies over it stays open
}

void PanelWar::SaveAndSelectDeckForTestRaidOnSelf() {
    if (OpenBattle::StopsRaid()) return;
    GameManager::War()->SaveDefenseSetup();
    SelectDeckForTest(VaneNetwork::GetUserID());
}

void PanelWar::ClickDefenseStash() {
    ServerWar& war = *GameManager::War();
    ServerCampaign& campaign = *GameManager::Campaign();
    const int32_t gold = war.DefensekStashGold;
    if (gold < 1) return;
    const PackagePointer package = WarRequest("claimStash", OrderKind::Payment);
    package->SyncLockKey = "defStash";
    package->AddShownPrice(gold);
    package->CallbackError = [self = engine::Ref(*this)](VanePackage& refused) {
        if (!self) return;
        VaneConnector::ShowRefusal(refused, "Claim Stash Failed");
        refused.DoRollback();
        self->RefreshStatsPanel();
        InfoBarCampaign::Instance->UpdateCounters();
    };
    const auto take = [&] {
        campaign.Gold += gold;
        package->RollbackGold += -gold;
        war.DefensekStashGold = 0;
        // Gives the gold back to the keep, unless the server has sent the player's money since the claim.
        package->RollbackFunction = [gold, edition = campaign.MoneyEdition()] {
            ServerWar* now = GameManager::War();
            const bool isOld = now && NetRollback::Instance().MoneyEdition() == edition;
            if (isOld && now->DefensekStashGold == 0) now->DefensekStashGold = gold;
        };
        SoundConfig::Play(&SoundConfig::LootCoinsSound);
        StashCounter->FinishCallback = [this] { RefreshStatsPanel(); };
        StashCounter->UpdateValue(0, 0);
        InfoBarCampaign::Instance->UpdateCounters();
    };
    GameManager::Instance->Payments.Send(package, take);
}

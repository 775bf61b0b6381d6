// Raids: their rations, the search for opponents, and the choice of a deck.
#include "engine/animation/Animator.h"
#include "engine/core/Clock.h"
#include "engine/data/Random.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "foundation/look/GameConfig.h"
#include "foundation/scene/UtilScene.h"
#include "foundation/text/Util.h"
#include "gui/boxes/MessageBoxPay.h"
#include "gui/counters/InfoBarCampaign.h"
#include "gui/lists/AwaitedList.h"
#include "net/connector/VaneConnector.h"
#include "net/session/VaneNetwork.h"
#include "screens/shared/DeckSelectItem.h"
#include "screens/shared/DeckSelector.h"
#include "screens/shared/Offers.h"
#include "screens/shared/OpenBattle.h"
#include "screens/shared/PanelLoadLevel.h"
#include "screens/shared/Resting.h"
#include "screens/social/chat/ModalChatPanel.h"
#include "screens/social/war/Opponent.h"
#include "screens/social/war/PanelWar.h"
#include "screens/social/war/WarRequest.h"
#include "state/campaign/ServerCampaign.h"
#include "state/cards/ServerCard.h"
#include "state/hub/GameManager.h"
#include "state/rules/ServerRules.h"
#include "state/war/ServerWar.h"

#include <algorithm>
#include <array>

using Quillvane::GameManager;

namespace {

constexpr double AfterReply = 1, BeforeReveal = 0.5;  // seconds
constexpr float LongestDelay = 2.5F;                  // seconds; each reveal waits a random time up to this
constexpr std::array<float, 3> Tilts{-3, 2, -1};      // of the battlefields' pictures, in degrees

void RefreshCurrencies() {
    if (InfoBarCampaign::Instance) InfoBarCampaign::Instance->UpdateCounters();
}

}  // namespace

// ---- rations ----------------------------------------------------------------------------------------------

void PanelWar::OfferRationRefill() {
    engine::LogInfo("No war rations!");
    ServerCampaign& campaign = *GameManager::Campaign();
    MessageBoxPay::Cards payCards;
    for (const auto& [id, card] : campaign.Cards)
        if (card->HasMod("warRefill") && card->Number > 0) payCards.push_back(card);
    engine::LogInfo("PAY CARDS: " + std::to_string(payCards.size()));

    MessageBoxPay& box = *MessageBoxPay::Instance;
    const int32_t cost = GameManager::War()->GetWarRationRefillCost();
    box.Show(
        "Refill?", "You are out of war rations!\nBuy instant refill?", GameConfig::Instance->BadgeWar, -1,
        cost, true,
        [this, cost](const std::string& kind, int32_t value) { BuyRationRefill(kind, value, cost); }, {},
        payCards);
    box.HideOnOK = false;  // the box stays until the rations have come
    TimeResource& refills = campaign.TimePointsWarRefresh;
    box.ShowLowerText(fmt::format("{}/{} refills left today.", refills.Points(), refills.PointsMax));
}

void PanelWar::BuyRationRefill(const std::string& kind, int32_t value, int32_t cost) {
    engine::LogInfo(fmt::format("Buy rations! {} {}", kind, value));
    if (!_refilling.expired()) return;  // a refill is under way: this is a second tap
    const auto request = std::make_shared<const bool>();
    const auto answered = [self = engine::Ref(*this), request](VanePackage& reply) {
        if (self) self->_refilling.reset();
        if (self && (!reply.Error || Payments::HasNewPrice(reply))) self->RefillReceived();
        if (reply.Error) VaneConnector::ShowError(reply);
    };
    _refilling = request;
    if (kind == "card") return GameManager::Instance->ConsumeConsumable(value, answered, answered, -1, -1);
    if (GameManager::Campaign()->Gold2 < cost) {
        engine::LogInfo("Not enough gems!");
        Offers::Instance().ShowMissingMoney(MoneyType::Gem, cost);
        return;
    }
    const PackagePointer package = WarRequest("refill", OrderKind::Payment);
    package->AddValue("pay", "gems");
    package->AddShownPrice(cost);
    package->CallbackSuccess = package->CallbackError = answered;
    GameManager::Instance->Payments.Send(package);
}

void PanelWar::RefillReceived() {
    // If the player has left this screen, the box may be asking something else by now.
    if (PanelWarMain->IsVisible()) MessageBoxPay::Instance->Hide();
    RefreshCurrencies();
    OnTimerEachSecond();
}

// ---- the search for opponents -----------------------------------------------------------------------------

void PanelWar::ClickAttack() {
    if (OpenBattle::StopsRaid()) return;
    if (GameManager::Campaign()->TimePointsWar.Points() < 1) return OfferRationRefill();
    if (MayFind()) FindOpponents(false);
    PanelOpponentSelect->Show();
    if (!AreScoutsOut()) ShowOpponents(true);
}

bool PanelWar::AreScoutsOut() const { return !_loadingOpponents.expired() || _revealing.IsRunning(); }

bool PanelWar::MayFind() const { return !AreScoutsOut() && !_opponentTimer.IsRunning(); }

void PanelWar::FindOpponents(bool paid) {
    const PackagePointer package = WarRequest("find", paid ? OrderKind::Payment : OrderKind::Question);
    const auto request = std::make_shared<const bool>();
    package->CallbackSuccess = [self = engine::Ref(*this), request](VanePackage& reply) {
        if (self) self->OpponentsReceived(reply);
    };
    package->CallbackError = [self = engine::Ref(*this), request, paid](VanePackage& failed) {
        if (self) self->OpponentsReceivedError(failed);
        if (paid) VaneConnector::ShowError(failed);  // a free search is repeated without a tap
    };
    _loadingOpponents = request;
    EnableRedraw(false);
    RedrawGemLabel->SetText(Util::ToGUI(GameManager::Rules()->RedrawOpponentsGems));
    _opponentStartTime = engine::Clock::UnscaledTime() + engine::Random::Float(0, LongestDelay);
    if (paid) {
        package->AddValue("pay", "1");
        GameManager::Instance->Payments.Send(package);
    } else {
        Util::DestroyChildren(OpponentList.Get());
        AwaitedOpponents->Await();  // OnTimerEachSecond repeats the search
        VaneNetwork::Instance->SessionSend(package);
    }
}

void PanelWar::ClickRedraw() {
    const int32_t cost = std::max(GameManager::Rules()->RedrawOpponentsGems, 1);
    if (GameManager::Campaign()->Gold2 < cost) {
        engine::LogInfo("Not enough gems!");
        Offers::Instance().ShowMissingMoney(MoneyType::Gem, cost);
        return;
    }
    if (AreScoutsOut()) return;
    FindOpponents(true);
    ShowOpponents(false);
}

void PanelWar::OpponentsReceived(VanePackage& reply) {
    _loadingOpponents.reset();
    if (reply.Error) return;
    _revealing.Stop();
    _revealing = StartRoutine(RevealOpponents(reply.shared_from_this()));
}

void PanelWar::OpponentsReceivedError(const VanePackage& failed) {
    _loadingOpponents.reset();
    _foundNobody.Reset();  // OnTimerEachSecond repeats a failed search at once
    if (failed.IsOutcomeUnknown())
        _opponentTimer.StopTimer();  // the list may be outdated: allows a new search at once
    else if (_opponentTimer.IsRunning())
        ShowOpponents(true);
}

engine::Routine PanelWar::RevealOpponents(PackagePointer reply) {
    co_await engine::RealSeconds(AfterReply);
    Util::DestroyChildren(OpponentList.Get());
    const engine::Json found = reply->ResponseJSON["oppo"];
    if (!found) {
        _opponentTimer.StopTimer();
        ForgetOpponent();
        co_return;
    }
    AwaitedOpponents->Came();
    _foundNobody.Reset();
    ListOpponents(found["us"]);
    _opponentTimer.StartTimer(static_cast<float>(GameManager::Rules()->WarOpponentLockTime),
                              found["ttl"].Float());
    RefreshCurrencies();
    co_await engine::Until(
        [this] { return _opponentStartTime <= engine::Clock::UnscaledTime() - BeforeReveal; });
    ShowOpponents(true);
    ForgetOpponent();
}

void PanelWar::ListOpponents(const engine::Json& found) {
    std::vector<engine::Json> entries;
    for (const engine::Json& entry : found.Elements()) entries.push_back(entry);
    std::ranges::stable_sort(entries, {}, [](const engine::Json& entry) { return entry["r"].Int(); });
    for (size_t i = 0; i < entries.size(); ++i) {
        Opponent& row = InstantiateElement(*OpponentTemplate, OpponentList.Get());
        if (row.LevelImage)
            row.LevelImage->Host().Transform().SetLocalAngles({0, 0, Tilts[i % Tilts.size()]});
        row.Init(entries[i], [this](int32_t userID) { ClickOpponent(userID); });
    }
}

void PanelWar::ShowOpponents(bool show) {
    OpponentAnimator->SetBool("ShowOpponents", show);
    EnableRedraw(show);
    RefreshOthers();
}

void PanelWar::EnableRedraw(bool enabled) const {
    if (auto* button = RedrawGemLabel->Host().GetAbove<engine::Button>()) button->SetInteractable(enabled);
}

void PanelWar::RefreshOthers() const {
    const bool waits = !AreScoutsOut() && _opponentTimer.IsRunning();
    LabelOthers->SetText(waits ? "New opponents\nin " + Util::SecondsToString(_opponentTimer.Remaining(), 10,
                                                                              ":", Util::TimeStringUnit::None)
                               : "");
}

// Keeps the opponent if the player is already choosing a deck against him.
void PanelWar::ForgetOpponent() {
    if (!PanelDeckSelect->IsActive()) _currentOpponentID = -1;
}

// ---- choosing an opponent and a deck ----------------------------------------------------------------------

void PanelWar::ClickOpponent(int32_t userID) {
    engine::LogInfo("CLICK OPPONENT " + std::to_string(userID));
    _currentRaidTest = false;
    _currentOpponentID = userID;
    SelectDeck(DeckSelectTypes::DeckForPlay,
               "Select Attack Deck\n<size=-15>These are the heroes who will face your chosen victim.</size>");
}

void PanelWar::SelectDeckForTest(int32_t userID) {
    // The profile may have been opened from the chat, and battles pause while the chat is open.
    if (ModalChatPanel::Instance) ModalChatPanel::Instance->Hide();
    _currentRaidTest = true;
    _currentOpponentID = userID;
    SelectDeck(
        DeckSelectTypes::DeckForPlay,
        "Select Attack Deck\n<size=-15>This is a <b>Test Raid</b> which will not count for War Rank or "
        "consume War Rations.</size>");
}

void PanelWar::SelectDeck(DeckSelectTypes use, const std::string& heading) {
    _currentDeckSelectType = use;
    DeckSelector->UpdateDecks();
    DeckSelectText->SetText(heading);
    PanelDeckSelect->Show();
}

void PanelWar::ClickDeck(const DeckSelectItem& deck) {
    engine::LogInfo("CLICK DECK");
    if (_currentDeckSelectType == DeckSelectTypes::DeckForDefense) return ChangeDefenseDeck(deck.DeckID);
    if (_currentOpponentID < 1 || Resting::Stops(deck.Deck.get())) return;
    _opponentTimer.StopTimer();  // the next raid gets new opponents
    PanelLoadLevel::Instance->ShowAndLoad_NewGameWar(_currentOpponentID, deck.DeckID, _currentRaidTest);
}

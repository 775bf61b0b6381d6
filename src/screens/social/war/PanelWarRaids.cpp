// Raids: their rations, and the choice of an opponent and a deck.
#include "engine/ui/Label.h"
#include "foundation/look/GameConfig.h"
#include "foundation/text/Util.h"
#include "gui/boxes/MessageBoxPay.h"
#include "gui/counters/InfoBarCampaign.h"
#include "net/connector/VaneConnector.h"
#include "screens/shared/DeckSelectItem.h"
#include "screens/shared/DeckSelector.h"
#include "screens/shared/Offers.h"
#include "screens/shared/OpenBattle.h"
#include "screens/shared/PanelLoadLevel.h"
#include "screens/shared/Resting.h"
#include "screens/social/chat/ModalChatPanel.h"
#include "screens/social/war/PanelWar.h"
#include "screens/social/war/WarRequest.h"
#include "state/campaign/ConsumeConsumable.h"
#include "state/campaign/ServerCampaign.h"
#include "state/cards/ServerCard.h"
#include "state/hub/GameManager.h"
#include "state/war/ServerWar.h"

using Quillvane::GameManager;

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
    if (kind == "card") return ConsumeConsumable(value, answered, answered);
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
    if (InfoBarCampaign::Instance) InfoBarCampaign::Instance->UpdateCounters();
    OnTimerEachSecond();
}

// ---- choosing an opponent and a deck ----------------------------------------------------------------------

void PanelWar::ClickAttack() {
    if (OpenBattle::StopsRaid()) return;
    if (GameManager::Campaign()->TimePointsWar.Points() < 1) return OfferRationRefill();
    PanelOpponentSelect->Show();
    _search.Show();
}

void PanelWar::ClickOpponent(int32_t userID) {
    engine::LogInfo("CLICK OPPONENT " + std::to_string(userID));
    _currentRaidTest = false;
    _currentOpponentID = userID;
    SelectDeck(DeckSelectTypes::DeckForPlay,
               "Select Attack Deck\n<size=-15>These are the heroes who will face your chosen victim.</size>");
}

// Keeps the opponent if the player is already choosing a deck against him.
void PanelWar::ForgetOpponent() {
    if (!PanelDeckSelect->IsActive()) _currentOpponentID = -1;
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
    _search.Expire();  // the next raid gets new opponents
    PanelLoadLevel::Instance->ShowAndLoad_NewGameWar(_currentOpponentID, deck.DeckID, _currentRaidTest);
}

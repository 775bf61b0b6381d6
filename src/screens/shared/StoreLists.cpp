/*
 * Fills the shelves of a shop and keeps the stock on them right while purchases are still open.
 * SetCardsOnList first lowers the new stock by the unanswered purchases, then sets the cards and
 * the callbacks that price them, draw them and pass on taps. A purchase is held in
 * _currentTransactions while it waits for more taps, then weakly in _underWay; Untold joins the
 * two. CardBought drops the answered purchase and takes over the server's stock. Lookups by
 * identifier need OnCreated to have run.
 */
#include "screens/shared/StoreLists.h"

#include "cards/hookins/HookIn.h"
#include "cards/lists/GUICardList.h"
#include "cards/widget/GUICard.h"
#include "engine/authored/Registry.h"
#include "engine/core/Log.h"
#include "engine/core/Untold.h"
#include "engine/ui/Glance.h"
#include "engine/ui/Label.h"
#include "engine/ui/Layout.h"
#include "foundation/look/CardConfig.h"
#include "gui/buttons/GUIButton.h"
#include "screens/shared/BuyButton.h"
#include "screens/shared/CardAmount.h"
#include "screens/shared/PriceTag.h"
#include "state/campaign/ServerCampaign.h"
#include "state/cards/HeroCard.h"
#include "state/cards/ServerHero.h"
#include "state/hub/GameManager.h"

#include <algorithm>

AUTHORED(StoreLists, Component, CardLists, ShopContent, PriceTagTemplate, BuyButtonTemplate, ClearSelection);

namespace {

// Compares card, currency and price, but not the stock: a new record of the same offer with fewer
// copies still counts as the same.
bool IsSameOffer(const ServerCard* offer, const ServerCard& before) {
    return offer && offer->CardID == before.CardID && offer->PriceType == before.PriceType &&
           offer->Price() == before.Price();
}

// Compares the new cards with the widgets in their slots, so it has to run before SetList replaces
// those. A hidden list brings no surprise, and empty places with CardID 0 don't count.
bool BringsOthers(const GUICardList& list, const StoreLists::Cards& cards) {
    const auto isOther = [&](const auto& card) {
        const auto* shown = card && card->CardID != 0 ? list.GetItemCast<GUICard>(card->UniqueID) : nullptr;
        return shown && shown->Card && !IsSameOffer(card.get(), *shown->Card);
    };
    return list.Host().IsActiveInTree() && std::ranges::any_of(cards, isOther);
}

}  // namespace

void StoreLists::OnCreated() {
    // A waiting purchase has already changed the player's records, but the shop's screen does not
    // know of it yet.
    engine::Untold::Keep(*this, [this] { SendWaiting(); });
    // A list without an identifier can't be found by name, but it can still be passed to the
    // methods that take the list itself.
    for (const auto& list : CardLists)
        if (list && !list->ListIdentifier.empty()) _cardLists[list->ListIdentifier] = list;
}

// ---- filling ----------------------------------------------------------------------------------------------

void StoreLists::SetCardsOnList(const std::string& listIdentifier, const Cards& cards) {
    if (GUICardList* list = FindList(listIdentifier)) SetCardsOnList(*list, cards, -1, {});
}

GUICardList* StoreLists::FindList(const std::string& listIdentifier) const {
    const auto found = _cardLists.find(listIdentifier);
    // The entry may outlast its list; an empty Ref is then treated like an unknown name.
    if (found != _cardLists.end() && found->second) return found->second.Get();
    engine::LogWarning("CARD LIST NOT FOUND: " + listIdentifier);
    return nullptr;
}

void StoreLists::SetCardsOnList(GUICardList& list, const Cards& cards, int32_t payCardID,
                                const std::string& payCardImage) {
    // Clears the selection: its widget may soon show another card, which the next tap would buy.
    const auto selected =
        _currentSelection && _currentSelection->ParentList() == &list ? _currentSelection->Card : nullptr;
    // A selection on another shelf stays. If there is none, or its widget is gone, the call still
    // hides the banner.
    if (!_currentSelection || selected) ClearSelection();
    // Comes before the cards are drawn, so that they never show copies that the player has already
    // taken.
    CountUntold(list, cards);
    // A tap right now is meant for the old cards.
    if (BringsOthers(list, cards)) engine::Glance::Startle();
    PayCardID = payCardID;
    PayCardImage = payCardImage;
    list.AdjustItemFunction = GUICard::Adjust_Minimal;
    list.SetList(MakeListObjects(cards));
    list.UpdateCardInfo = [this](GUICard& card) { UpdateRegularCardInfo(card); };
    list.Filter([this](ListItem& item) { return AddPrice(item); });
    list.ClickCallback = [this, &list](ListItem& item) { ClickCard(list, item, false); };
    // MoveOverNeighbours turns the row's layout off; the new cards need it to find their places.
    if (auto* row = list.Content->Get<engine::LayoutGroup>()) row->SetOn(true);
    // One banner serves all lists. It is made with the first filling, so Select works only after
    // that.
    if (!_buyButton) {
        engine::Object& banner = engine::Copy(BuyButtonTemplate->Host(), ShopContent.Get());
        banner.Transform().SetLocalScale(1);
        banner.SetActive(false);
        _buyButton = banner.Get<BuyButton>();
    }
    auto* same = selected ? list.GetItemCast<GUICard>(selected->UniqueID) : nullptr;
    // Selects the slot again only if the offer is unchanged and can still be bought. If its price
    // went from 100 to 120, the player has to select it anew.
    if (same && IsSameOffer(same->Card.get(), *selected) && StockOf(*same->Card) != 0) Select(*same);
}

// A package that is gone, still active, failed or without a response counts as not answered.
bool StoreLists::StoreTransaction::IsAnswered() const {
    const auto sent = Sent.lock();
    return sent && !sent->Active && !sent->Error && !sent->ResponseString.empty();
}

std::vector<StoreLists::Purchase> StoreLists::Untold(const GUICardList& list) const {
    std::vector<Purchase> untold = _currentTransactions;
    // A purchase that nobody holds any longer can't be locked, and drops out here.
    for (const auto& one : _underWay)
        if (Purchase purchase = one.lock(); purchase && !purchase->IsAnswered())
            untold.push_back(std::move(purchase));
    std::erase_if(untold, [&](const Purchase& one) { return !(one->List == &list); });
    return untold;
}

void StoreLists::CountUntold(const std::string& listIdentifier, const Cards& told) {
    if (const GUICardList* list = FindList(listIdentifier)) CountUntold(*list, told);
}

// Lowers the new stock by the purchases that the server has not answered yet: the server handles requests in
// order, so its stock does not count them. If the stock is too small for a purchase, the stock stays as it
// is, and the server will refuse the purchase.
void StoreLists::CountUntold(const GUICardList& list, const Cards& told) const {
    for (const Purchase& purchase : Untold(list)) {
        const auto slot = static_cast<size_t>(purchase->SlotID);
        const auto offer = slot < told.size() ? told[slot] : nullptr;
        // If the record is the same, the taps have already lowered its number; taking them off
        // again would count them twice. A slot beyond the new stock gives no offer and is skipped
        // as well.
        if (offer == purchase->Card || !IsSameOffer(offer.get(), *purchase->Card)) continue;
        if (offer->Number >= 0 && offer->Number < purchase->NumberBought) continue;
        // A stock of 5 with 2 bought becomes 3; a negative stock means any number and stays.
        if (offer->Number > 0) offer->Number -= purchase->NumberBought;
        // From now on the purchase belongs to the new record: further taps on it still join this
        // purchase, and a refusal gives the copies back to it.
        purchase->Card = offer;
    }
}

bool StoreLists::AddPrice(ListItem& item) {
    auto* card = dynamic_cast<GUICard*>(&item);
    if (!card || !card->Card) return false;
    const ServerCard& offer = *card->Card;
    if (offer.Type == ServerCard::CardType::Text) return true;  // an empty place of a shelf
    if (card->Button) card->Button->SetEnabled(StockOf(*card->Card) != 0, true);
    if (!offer.IsFree()) {
        PriceTag::AddToCard(*PriceTagTemplate, *card);
        const bool isGear = offer.Text == "eq" || offer.Text == "eqx5";
        if (const CardConfig& config = *CardConfig::Instance; offer.Type == ServerCard::CardType::Pack)
            HookIn::AddToCard(isGear ? *config.PackEqHookInTemplate : *config.PackHookInTemplate, *card);
    }
    item.Refresh();
    return true;
}

// ---- what a card on the shelf shows -----------------------------------------------------------------------

void StoreLists::UpdateRegularCardInfo(GUICard& card) {
    if (!card.Card) return;
    ServerCard& offer = *card.Card;
    using enum ServerCard::CardType;
    const bool isSmall = offer.Type == ResourceCraft || offer.Type == ResourceQuest;
    card.Host().Transform().SetLocalScale(isSmall ? 0.85F : 1);
    // Takes the place of the player's own card if he has none.
    const ServerCard unowned(offer, false);
    const auto owned = Quillvane::GameManager::Campaign()->GetCard(offer.CardID, true);
    card.UpdateCardNumber(true, false, owned ? owned.get() : &unowned);

    const int32_t stock = StockOf(offer);
    if (auto* price = dynamic_cast<PriceTag*>(card.Price.Get())) price->Enable(stock != 0);
    // The lower edge stands over the card's title, also if that has two lines.
    const engine::RectTransform& number = *card.NumberDeck->Host().Rect();
    // A number field 40 high is placed at 52, which keeps its lower edge at 32.
    card.NumberDeck->Host().Transform().SetLocalPosition({0, 32 + number.Size().y / 2, 0});
    ShowCardAmount(card, stock);
    card.SetEnabled(stock != 0);
    if (offer.Type == Pack && card.InfoButton) card.InfoButton->SetActive(!card.HideInfoButton);
}

// The stock for this player: 0 for a hero or a war card that he has already.
int32_t StoreLists::StockOf(ServerCard& offer) {
    const ServerCampaign& campaign = *Quillvane::GameManager::Campaign();
    if (offer.MainType == CardMainType::War && campaign.GetCardCount(offer.CardID) > 0) return 0;
    const auto* hero = dynamic_cast<const HeroCard*>(&offer);
    // Written into the offer itself, so that code which reads Number directly also sees it as sold
    // out. For a war card only the result is 0.
    if (hero && hero->Hero && campaign.GetServerHero(hero->Hero->HeroID)) offer.Number = 0;
    return offer.Number;
}

void StoreLists::RefreshAllDynamicContent() {
    for (const auto& [identifier, list] : _cardLists)
        if (list)
            for (GUICard* card : list->GetCards()) card->RefreshDynamicValues();
}

// ---- answers to purchases ---------------------------------------------------------------------------------

void StoreLists::CardBought(const std::string& listIdentifier, int32_t slot, const Cards& cards) {
    if (GUICardList* list = FindList(listIdentifier)) CardBought(*list, slot, cards);
}

void StoreLists::CardBought(GUICardList& list, int32_t slot, const Cards& cards) {
    const auto settled = std::ranges::find_if(_underWay, [&](const auto& one) {
        const Purchase purchase = one.lock();
        return purchase && purchase->List == &list && purchase->SlotID == slot;
    });
    // Must happen before Untold is asked below, or the answered purchase would be taken off the
    // new stock once more. New purchases are added at the end, so the first match is the oldest
    // one for this slot.
    if (settled != _underWay.end()) _underWay.erase(settled);
    GUICard* bought = list.GetItemCast<GUICard>(slot);
    if (bought && bought->Card && bought->Card->MainType == CardMainType::Pack) {
        bought->RefreshDisplayObject();
        // Called directly, so the list must have been filled by SetCardsOnList, which sets this
        // function.
        list.UpdateCardInfo(*bought);
    }
    // The stock of the bought slot was lowered with the tap.
    for (int32_t i = 0; i < static_cast<int32_t>(cards.size()); ++i) {
        const int32_t stock = cards[static_cast<size_t>(i)]->Number;
        engine::LogInfo(fmt::format("UPDATE CARD: {}  n: {}", i, stock));
        GUICard* card = list.GetItemCast<GUICard>(i);
        if (i == slot || !card || !card->Card) continue;
        card->Card->Number = stock;
        for (const Purchase& purchase : Untold(list))
            if (purchase->SlotID == i && stock > 0)
                card->Card->Number = std::max(card->Card->Number - purchase->NumberBought, 0);
        if (card->Card->Number == 0) engine::LogInfo("DISABLE CARD: " + card->Card->Name);
        card->Refresh();
    }
}

#include "screens/shared/StoreLists.h"

#include "cards/hookins/HookIn.h"
#include "cards/lists/GUICardList.h"
#include "cards/widget/GUICard.h"
#include "engine/authored/Registry.h"
#include "engine/core/Log.h"
#include "engine/ui/Label.h"
#include "engine/ui/Layout.h"
#include "foundation/look/CardConfig.h"
#include "gui/buttons/GUIButton.h"
#include "screens/shared/BuyButton.h"
#include "screens/shared/CardAmount.h"
#include "screens/shared/PriceTag.h"
#include "state/campaign/ServerCampaign.h"
#include "state/cards/HeroCard.h"
#include "state/heroes/ServerHero.h"
#include "state/hub/GameManager.h"

#include <algorithm>

AUTHORED(StoreLists, Component, CardLists, ShopContent, PriceTagTemplate, BuyButtonTemplate, ClearSelection);

void StoreLists::OnCreated() {
    for (const auto& list : CardLists)
        if (list && !list->ListIdentifier.empty()) _cardLists[list->ListIdentifier] = list;
}

// ---- filling ----------------------------------------------------------------------------------------------

void StoreLists::SetCardsOnList(const std::string& listIdentifier, const Cards& cards) {
    if (GUICardList* list = FindList(listIdentifier)) SetCardsOnList(*list, cards, -1, {});
}

GUICardList* StoreLists::FindList(const std::string& listIdentifier) const {
    const auto found = _cardLists.find(listIdentifier);
    if (found != _cardLists.end() && found->second) return found->second.Get();
    engine::LogWarning("CARD LIST NOT FOUND: " + listIdentifier);
    return nullptr;
}

void StoreLists::SetCardsOnList(GUICardList& list, const Cards& cards, int32_t payCardID,
                                const std::string& payCardImage) {
    // Its widget may show another card from now on, which the next tap would buy.
    if (!_currentSelection || _currentSelection->ParentList() == &list) ClearSelection();
    PayCardID = payCardID;
    PayCardImage = payCardImage;
    list.AdjustItemFunction = GUICard::Adjust_Minimal;
    list.SetList(MakeListObjects(cards));
    list.UpdateCardInfo = [this](GUICard& card) { UpdateRegularCardInfo(card); };
    list.Filter([this](ListItem& item) { return AddPrice(item); });
    list.ClickCallback = [this, &list](ListItem& item) { ClickCard(list, item, false); };
    FixPlaces(list);
    if (_buyButton) return;
    engine::Object& banner = engine::Copy(BuyButtonTemplate->Host(), ShopContent.Get());
    banner.Transform().SetLocalScale(1);
    banner.SetActive(false);
    _buyButton = banner.Get<BuyButton>();
}

// A selected card moves to the end of its siblings, so that it lies over its neighbours. All stay where they
// are.
void StoreLists::FixPlaces(const GUICardList& list) {
    auto* row = list.Content ? list.Content->Get<engine::LayoutGroup>() : nullptr;
    if (!row) return;
    row->SetOn(true);
    CallLater(0.1, [row = engine::Ref(*row)] {
        if (!row) return;
        engine::Layout::Now(row->Host());
        row->SetOn(false);
    });
}

bool StoreLists::AddPrice(ListItem& item) {
    auto* card = dynamic_cast<GUICard*>(&item);
    if (!card || !card->Card) return false;
    const ServerCard& offer = *card->Card;
    if (offer.Type == ServerCard::CardType::Text) return true;  // an empty place of a shelf
    if (card->Button) card->Button->SetEnabled(offer.Number != 0, true);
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
    const ServerCard unowned(offer, false);
    const auto owned = Quillvane::GameManager::Campaign()->GetCard(offer.CardID, true);
    card.UpdateCardNumber(true, false, owned ? owned.get() : &unowned);

    const int32_t stock = StockOf(offer);
    if (auto* price = dynamic_cast<PriceTag*>(card.Price.Get())) price->Enable(stock != 0);
    card.NumberDeck->Host().Transform().SetLocalPosition({0, 32, 0});
    ShowCardAmount(card, stock);
    card.SetEnabled(stock != 0);
    if (offer.Type == Pack && card.InfoButton) card.InfoButton->SetActive(!card.HideInfoButton);
}

// Whoever has a hero or a defence already can't buy him or it again.
int32_t StoreLists::StockOf(ServerCard& offer) {
    const ServerCampaign& campaign = *Quillvane::GameManager::Campaign();
    if (offer.MainType == CardMainType::War && campaign.GetCardCount(offer.CardID) > 0) return 0;
    const auto* hero = dynamic_cast<const HeroCard*>(&offer);
    if (hero && hero->Hero && campaign.GetServerHero(hero->Hero->HeroID)) offer.Number = 0;
    return offer.Number;
}

void StoreLists::RefreshAllDynamicContent() {
    for (const auto& [identifier, list] : _cardLists)
        if (list)
            for (GUICard* card : list->GetCards()) card->RefreshDynamicValues();
}

// ---- what became of a purchase ----------------------------------------------------------------------------

void StoreLists::CardBought(const std::string& listIdentifier, int32_t slot, const Cards& cards) {
    if (GUICardList* list = FindList(listIdentifier)) CardBought(*list, slot, cards);
}

void StoreLists::CardBought(GUICardList& list, int32_t slot, const Cards& cards) {
    GUICard* bought = list.GetItemCast<GUICard>(slot);
    if (bought && bought->Card && bought->Card->MainType == CardMainType::Pack) {
        bought->RefreshDisplayObject();
        bought->RefreshDynamicValues();
    }
    // The bought slot was lowered already. Of purchases that wait the server does not know yet.
    for (int32_t i = 0; i < static_cast<int32_t>(cards.size()); ++i) {
        const int32_t stock = cards[static_cast<size_t>(i)]->Number;
        engine::LogInfo(fmt::format("UPDATE CARD: {}  n: {}", i, stock));
        GUICard* card = list.GetItemCast<GUICard>(i);
        if (i == slot || !card || !card->Card) continue;
        card->Card->Number = stock > 0 ? std::max(stock - WaitingFor(list, i), 0) : stock;
        if (card->Card->Number == 0) engine::LogInfo("DISABLE CARD: " + card->Card->Name);
        card->Refresh();
    }
}

/*
 * Fills lists with products for real money, hooks a price tag to each card and turns a tap into a
 * purchase. OnCreated gives the lists their callbacks, so cards react only after it has run. A
 * purchase takes along a callback that redraws all lists, so that each card reads CanBuy again.
 */
#include "screens/shared/ProductLists.h"

#include "cards/lists/GUICardList.h"
#include "cards/widget/GUICard.h"
#include "engine/authored/Registry.h"
#include "screens/shared/Offers.h"
#include "screens/shared/PriceTagIAP.h"
#include "state/hub/GameManager.h"
#include "state/store/ServerStore.h"

AUTHORED(ProductLists, Component, Lists, PriceTagTemplate);

void ProductLists::OnCreated() {
    for (const auto& list : Lists) {
        list->UpdateCardInfo = &ProductLists::RefreshIAPCardFunction;
        list->ClickCallback = [this](ListItem& item) { BuyIAPCardFunction(item); };
        list->AdjustItemFunction = GUICard::Adjust_Minimal;
    }
}

void ProductLists::Fill(GUICardList& list, const RecordList<ServerIAPProduct>& products) {
    list.Clear();
    list.SetList(MakeListObjects(products));
    list.ShareRow();
    list.Filter([this](ListItem& item) { return AddIAPPrice(item); });
}

bool ProductLists::AddIAPPrice(ListItem& item) const {
    // Puts each item in front of those before it: products A, B, C end up as C, B, A.
    item.Host().MoveToFirst();
    auto* card = dynamic_cast<GUICard*>(&item);
    if (card && card->Card) HookIn::AddToCard(PriceTagTemplate->Host(), *card);
    // True even for an item without a card: the filter serves as a pass over the items and rejects
    // none.
    return true;
}

void ProductLists::RefreshIAPCardFunction(GUICard& card) {
    const auto* product = dynamic_cast<const ServerIAPProduct*>(card.Card.get());
    if (!product) return;
    card.SetEnabled(product->CanBuy);
    if (auto* price = card.GetHookIn<PriceTagIAP>()) price->Refresh();
}

void ProductLists::BuyIAPCardFunction(const ListItem& item) {
    const auto* card = dynamic_cast<const GUICard*>(&item);
    const auto product = card ? std::dynamic_pointer_cast<ServerIAPProduct>(card->Card) : nullptr;
    // Checked again at the tap, whatever the card looks like.
    if (!product || !product->CanBuy) return;
    // The component may be gone by the time the purchase ends, so the callback tests its Ref
    // first.
    const auto bought = [self = engine::Ref(*this)] {
        if (self) self->RefreshIAP();
    };
    if (product->IsInstantBuy())
        Quillvane::GameManager::Store()->PurchaseIAP(bought, product->ProductID);
    else
        Offers::Instance().ShowProduct(product, bought);
}

void ProductLists::RefreshIAP() {
    for (const auto& list : Lists) list->RefreshAll();
}

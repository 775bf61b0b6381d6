/*
 * Runs the shop: it fills the shelves and product lists from ServerStore, sends purchases of cards
 * and pays for new stock. StoreLists gathers the player's purchases and hands them over through
 * callbacks; BuyCardFunction turns each into a package for Payments. Purchases that still wait
 * must be sent before the shelves change, so both a store update and ClickRefresh call SendWaiting
 * first. While a restock runs, its lock key keeps the timer from enabling the button again.
 * Replies may arrive after the screen is gone, so their callbacks test their references before
 * use.
 */
#include "screens/campaign/PanelStoreParent.h"

#include "cards/lists/GUICardList.h"
#include "engine/authored/Registry.h"
#include "engine/core/OneOnly.h"
#include "engine/ui/Label.h"
#include "foundation/text/Util.h"
#include "gui/buttons/GUIButton.h"
#include "gui/counters/InfoBarCampaign.h"
#include "gui/lists/AwaitedList.h"
#include "net/connector/VaneConnector.h"
#include "screens/shared/Offers.h"
#include "screens/shared/PackCards.h"
#include "screens/shared/ProductLists.h"
#include "state/campaign/ServerCampaign.h"
#include "state/cards/ServerCard.h"
#include "state/hub/GameManager.h"
#include "state/store/ServerStore.h"
#include "state/upward/GameView.h"

AUTHORED(PanelStoreParent, GUIScreen, GeneralMerchantText, StoreLists, ShopOffers, ShopGems, ShopGold,
         ShopWar, Products, ListIAP, ListIAP1, RefreshTimer, RefreshTimerBottom, RefreshButtonGeneral,
         RefreshButtonWar, RefreshCostGeneral, RefreshCostWar, RefreshShadeGeneral, RefreshShadeWar, Awaited,
         ClickRefresh, ClickOutside);

engine::Ref<PanelStoreParent> PanelStoreParent::Instance;
using Quillvane::GameManager;

namespace {

constexpr const char *GeneralShelf = "G", *WarShelf = "W";

ServerStore& Store() { return *GameManager::Store(); }
// ClickRefresh locks with this key and the timer asks for it, so both must build it here.
std::string LockOf(const std::string& shelf) { return "refreshList_" + shelf; }

// After a refusal the store is loaded again: its goods may have changed.
void LookAtShelves(const VanePackage& refused) {
    // A lost order is not an answer about the goods, so it causes no reload.
    if (!refused.IsLostOrder()) Store().RefreshStore();
}

}  // namespace

// ---- opening and closing ----------------------------------------------------------------------------------

void PanelStoreParent::OnAwake() {
    if (!engine::BecomeInstance(*this)) return;
    StoreLists->BuyCardStartedCallback = [](const StoreLists::Purchase& purchase) {
        // Gathers the package at the first card only; a higher number bought in the same purchase
        // does not gather it again.
        if (purchase->NumberBought == 1) GameManager::Instance->Payments.Gather(purchase->Package);
    };
    StoreLists->BuyCardCallback = [this](const StoreLists::Purchase& purchase) { BuyCardFunction(purchase); };
}

// Waiting purchases are sent before the store's new data replace its shelves, also while another screen
// shows.
void PanelStoreParent::OnStart() {
    ServerStore* store = GameManager::Store();
    if (!store) return;
    store->StoreUpdating.Add(StoreLists.Get(), &::StoreLists::SendWaiting);
    // Both handlers are registered under StoreLists and not under this panel. Listen and OnHide
    // remove the panel's own handlers from StoreUpdated, and this one has to survive that.
    store->StoreUpdated.Add(StoreLists.Get(), [shop = StoreLists] {
        for (const auto& [shelf, cards] : Store().StoreCards) shop->CountUntold(shelf, cards);
    });
}

GUIScreen* PanelStoreParent::CurrentDefaultChildScreen() {
    // With a timer running in the store the shop opens on the offers, otherwise on the layout's
    // default tab.
    return Store().LowestTimer() ? ShopOffers.Get() : DefaultChildScreen.Get();
}

void PanelStoreParent::OnShow(bool) { Listen(); }

// If the shop is opened on one of its tabs, this is called and not OnShow.
void PanelStoreParent::OnChildShow(GUIScreen& child) {
    // Not yet visible means that the shop is just opening on this tab. Later calls are changes of
    // tab, which drop the selection.
    if (!IsVisible()) return Listen();
    if (child.ScreenName == "IAP") Store().ResetProductInterstitial();
    StoreLists->ClearSelection();
}

void PanelStoreParent::Listen() {
    // Removing first keeps a single subscription, as both OnShow and OnChildShow can come here.
    // UpdateStore is then called directly, because data that are already loaded raise no event.
    Store().StoreUpdated.Remove(this);
    Store().StoreUpdated.Add(this, &PanelStoreParent::UpdateStore);
    UpdateStore();
}

void PanelStoreParent::OnHide(bool) {
    StoreLists->ClearSelection();
    Store().MarkAsViewed();
    Store().StoreUpdated.Remove(this);
}

// ---- what is on sale --------------------------------------------------------------------------------------

void PanelStoreParent::UpdateStore() {
    const ServerStore& store = Store();
    // Until the store is ready, the shelves and costs keep what they showed before. The product
    // lists are filled regardless.
    if (store.Ready) {
        RefreshCostGeneral->SetText(Util::ToGUI(store.RefreshCostGeneral));
        RefreshCostWar->SetText(Util::ToGUI(store.RefreshCostWar));
        for (const auto& [shelf, cards] : store.StoreCards) StoreLists->SetCardsOnList(shelf, cards);
        GeneralMerchantText->SetText(store.UnlockText);
    }
    Products->Fill(*ListIAP, store.Products_Gems);
    Products->Fill(*ListIAP1, store.Products_Misc);
    // Called at once so that waiting signs, buttons and the countdown do not lag behind by up to a
    // second.
    OnTimerEachSecond();
}

void PanelStoreParent::OnTimerEachSecond() {
    const ServerStore& store = Store();
    for (const auto& goods : Awaited)
        if (store.Ready)
            goods->Came();
        else
            goods->Await([] { Store().RefreshStore(); });
    for (const char* list : {GeneralShelf, WarShelf})
        if (!VanePackage::IsSyncLocked(LockOf(list))) ShowRestocking(list, false);
    // At zero the time is empty and the label keeps just its heading.
    const float left = store.RefreshTimer->Remaining();
    const std::string time = left > 0 ? Util::SecondsToString(left, 10, ":", Util::TimeStringUnit::None) : "";
    for (const LabelPart& label : {RefreshTimer, RefreshTimerBottom}) {
        // A layout may leave out either label.
        if (!label) continue;
        label->Host().SetActive(store.Ready);
        label->SetText("<size=-10>Shop Restock</size>\n" + time);
    }
}

// ---- a card -----------------------------------------------------------------------------------------------

void PanelStoreParent::BuyCardFunction(const StoreLists::Purchase& purchase) {
    // Takes the package out of the purchase, which from here on knows it as Sent and has no open
    // package left.
    const PackagePointer package = std::exchange(purchase->Package, nullptr);
    purchase->Sent = package;
    package->BringsPack = purchase->Card->MainType == CardMainType::Pack;
    if (package->BringsPack) package->ShowsPack = "storeaction/cards";
    package->AddValue("a", "store");
    package->AddValue("type", "Buy");
    package->AddValue("li", purchase->List->ListIdentifier);
    package->AddValue("slot", purchase->SlotID);
    package->AddValue("cardID", purchase->Card->CardID);
    // A single card goes without a number; three cards add "number" 3.
    if (purchase->NumberBought > 1) package->AddValue("number", purchase->NumberBought);
    // The price passed is that of the card, not multiplied by the number. Free cards carry none.
    if (!purchase->Card->IsFree()) package->AddShownPrice(purchase->Card->Price());
    package->CallbackSuccess = [shop = StoreLists, purchase](VanePackage& reply) {
        // The pack is shown even if the shop is gone by now; only the entry on the shelf needs the
        // list.
        if (reply.BringsPack) ShowPack(reply);
        if (shop && purchase->List) shop->CardBought(*purchase->List, purchase->SlotID, {});
        GameView::Instance().ShowNextHelp({});
    };
    package->CallbackError = [shop = StoreLists, purchase](VanePackage& refused) {
        // CardBoughtError takes care of the refusal while the lists exist. Without them the
        // package is rolled back directly. The reload comes after either.
        if (shop)
            shop->CardBoughtError(refused, purchase);
        else
            refused.DoRollback();
        LookAtShelves(refused);
    };
    GameManager::Instance->Payments.Send(package);
}

// An empty list of cards closes the box that waits for the pack.
void PanelStoreParent::ShowPack(const VanePackage& reply) {
    const engine::Json& bought = reply.ResponseJSON["storeaction"];
    // A reply without a pack's name counts as no pack.
    const bool isPack = !bought["pack"].TextOr("").empty();
    PackCards::Instance->ShowCards(
        isPack ? ServerCard::CreateCardsFromRewards(bought["cards"]) : RecordList<ServerCard>(), {});
}

// ---- new stock --------------------------------------------------------------------------------------------

void PanelStoreParent::ClickRefresh(std::string list) {
    const int32_t price = list == GeneralShelf ? Store().RefreshCostGeneral : Store().RefreshCostWar;
    // Having exactly the price is enough. The offer is given the full price, not the missing part.
    if (GameManager::Campaign()->Gold2 < price) {
        Offers::Instance().ShowMissingMoney(MoneyType::Gem, price);
        return;
    }
    const PackagePointer package = VanePackage::Make("play", OrderKind::Payment);
    package->AddValue("a", "store");
    package->AddValue("type", "Refresh");
    package->AddShownPrice(price);
    package->AddValue("li", list);
    // Names the stock that the player sees: he does not pay if it has been replaced for free meanwhile.
    if (Store().Filling != 0) package->AddValue("filling", Store().Filling);
    package->SyncLockKey = LockOf(list);
    package->Shows.emplace_back(Payments::Goods);
    package->CallbackSuccess = [self = engine::Ref(*this), list](VanePackage& reply) {
        // The new stock and money are taken over whether or not the panel still exists, and before
        // the counters are redrawn.
        if (reply.ResponseJSON.Has("store")) Store().UpdateFromJSON(reply.ResponseJSON["store"]);
        if (InfoBarCampaign::Instance) InfoBarCampaign::Instance->UpdateCounters();
        if (self) self->ShowRestocking(list, false);
    };
    package->CallbackError = [self = engine::Ref(*this), list](VanePackage& refused) {
        VaneConnector::ShowRefusal(refused, "Store Restock Failed");
        // Enables the button again at once, while LookAtShelves may load the store anew.
        if (self) self->ShowRestocking(list, false);
        LookAtShelves(refused);
    };
    // The waiting purchases refer to the goods now on the shelves, so they must go out before the
    // order that replaces them.
    StoreLists->SendWaiting();
    // If the package is not accepted, no restock is under way, so the selection and the button
    // stay as they are.
    if (!GameManager::Instance->Payments.Send(package)) return;
    StoreLists->ClearSelection();
    ShowRestocking(list, true);
}

void PanelStoreParent::ShowRestocking(const std::string& list, bool underWay) {
    // Every list other than the general one is treated as the war shelf, just as for the price in
    // ClickRefresh. The timer also calls this with false, which enables the button once the store
    // has become ready.
    const bool isGeneral = list == GeneralShelf;
    // Disabled until the store is loaded: the player pays only to replace goods that he sees.
    (isGeneral ? RefreshButtonGeneral : RefreshButtonWar)->SetEnabled(!underWay && Store().Ready, underWay);
    (isGeneral ? RefreshShadeGeneral : RefreshShadeWar)->SetActive(underWay);
}

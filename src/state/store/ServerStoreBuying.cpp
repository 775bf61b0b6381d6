// Buying for real money: the game server makes an order, the platform's store takes the money, and the game
// server checks the purchase and gives the goods.
#include "foundation/device/PanelDB.h"
#include "foundation/text/Util.h"
#include "net/boxes/NetBoxes.h"
#include "net/session/VaneNetwork.h"
#include "state/codes/NamedValue.h"
#include "state/store/Buyers.h"
#include "state/store/ServerStore.h"
#include "state/upward/CurrencyBar.h"
#include "state/upward/Records.h"

#include <fmt/format.h>

#include <algorithm>

namespace {

constexpr const char* GemsOfTheButton = "gems_100";
constexpr double LongestPayment = 60;  // seconds after which the player can go on without an answer

std::string InRed(const std::string& text) { return "<i>" + NetBoxes::InRed(text) + "</i>"; }

void ShowBox(const std::string& title, const std::string& text, bool closesByTapBeside = false,
             std::function<void(bool)> done = {}) {
    NetBoxes::Message message;
    message.Title = title;
    message.Text = text;
    message.ClosesByTapBeside = closesByTapBeside;
    message.Done = std::move(done);
    NetBoxes::Instance().ShowMessage(message);
}
void ShowError(const std::string& text) { ShowBox("Purchase Error", text); }
void ShowNotReady() {
    engine::LogWarning("IAP purchaser not initialized. Aborting purchase.");
    ShowBox("Purchase",
            std::string(NetBoxes::ErrorRed).append("IAP purchaser not initialized. Aborting purchase."),
            true);
}

// Tells the player what a purchase has brought.
void ShowGoods(const engine::Json& answer) {
    // Entries are joined by line breaks, so "A" and "B" become "A\nB". The text about restoring
    // appears only if no line came, and an answer with neither shows no box at all.
    std::string lines;
    for (const engine::Json& line : answer["orderMsgs"].Elements())
        lines += (lines.empty() ? "" : "\n") + line.TextOr("");
    if (!lines.empty())
        ShowBox("Purchase", lines, false, [](bool) {
            // Runs when the box is done, perhaps much later, so whether the records still exist is
            // tested here and not when the box opens.
            if (Records::Instance) Records::Instance->NoteSeen();
        });
    else if (answer.Has("noRestore"))
        ShowBox("Purchase", "No products to restore.");
}

std::string CodeAndText(const VanePackage& package) {
    return InRed("ER-" + package.ErrorCode + ": " + package.ErrorText);
}

}  // namespace

void ServerIAPOrder::UpdateFromJSON(const engine::Json& node, const JSONOptions&) {
    // A node without "st" keeps the present state. The check comes before the first assignment, so
    // an unknown state leaves the whole order as it was.
    const OrderState told = node.Has("st") ? engine::EnumFromText(node["st"].View(), OrderState(-1)) : State;
    engine::Check(told != OrderState(-1), "An order has an unknown state");
    State = told;
    // A key that is missing keeps the old value, so an answer may bring only part of an order.
    OrderID = node["ID"].TextOr(OrderID);
    if (node.Has("prodID")) ProductID = node["prodID"].Int();
    VendorID = node["vendID"].TextOr(VendorID);
    Payload = node["dpl"].TextOr(Payload);
}

// The order starts with the product alone. The server's answer to the request adds the order's ID,
// vendor ID and payload, which the platform's purchase and the later lookup need.
void ServerStore::PurchaseIAP(std::function<void()> bought, int32_t product) {
    const auto order = std::make_shared<ServerIAPOrder>();
    order->ProductID = product;
    PurchaseIAP_SendRequest(std::move(bought), order);
}

void ServerStore::PurchasePremium(std::function<void()> bought, int32_t game) {
    const auto premium = Product_PremiumAccount();
    if (!premium) return;
    const auto order = std::make_shared<ServerIAPOrder>();
    order->ProductID = premium->ProductID;
    // Options travel as extra values of the request, next to the product's ID.
    order->Options.Set("gameid", std::to_string(game));
    PurchaseIAP_SendRequest(std::move(bought), order);
}

// Buys the first gem product whose vendor ID is the button's. If none matches, nothing happens and
// the player sees no message.
void ServerStore::PurchaseGems() {
    if (Products_Gems.empty()) return engine::LogInfo("NO GEMS FOUND");
    for (const auto& product : Products_Gems)
        if (product->VendorID == GemsOfTheButton) return PurchaseIAP({}, product->ProductID);
}

// ---- the order --------------------------------------------------------------------------------------------

void ServerStore::PurchaseIAP_SendRequest(std::function<void()> bought,
                                          std::shared_ptr<ServerIAPOrder> order) {
    // Both checks come before any member is changed, so a second tap leaves the running order, its
    // callback and its loading screen alone. The new `bought` is then dropped without a call.
    if (CurrentOrder) return engine::LogInfo("IAP order already being processed.");
    if (!Purchaser || !::Purchaser::IsInitialized()) return ShowNotReady();
    // The loading screen belongs to CurrentOrder: both are set here and both end in
    // EndCurrentOrder.
    _uncover = NetBoxes::Instance().ShowLoading("Purchasing...");
    CurrentOrder = std::move(order);
    CurrentOrder->Bought = std::move(bought);
    const PackagePointer package = VanePackage::Make("play", OrderKind::Step);
    package->AddValue("a", "iap");
    package->AddValue("action", "req");
    package->AddValue("prodid", CurrentOrder->ProductID);
    package->AddValue("type", "googlePlay");
    for (const auto& [key, value] : CurrentOrder->Options) package->AddValue(key, value);
    package->CallbackSuccess = [self = engine::Ref(*this)](VanePackage& reply) {
        if (self) self->PurchaseIAP_RequestReceived(reply);
    };
    package->CallbackError = [self = engine::Ref(*this)](VanePackage& reply) {
        if (self) self->PurchaseIAP_RequestReceivedError(reply);
    };
    // If the request has led to no purchase, the player must not go on waiting.
    package->Over = [self = engine::Ref(*this), order = CurrentOrder] {
        // A handle of 0 means that no purchase was begun, be it after a refusal, an unreadable
        // order or a purchaser that is not ready. With another handle the order stays for the
        // platform's answer or for LetGoOn. Comparing the orders protects a newer one from the end
        // of an old request.
        if (self && self->CurrentOrder == order && order->Purchase == 0) self->EndCurrentOrder();
    };
    VaneNetwork::Instance->SessionSend(package);
}

std::shared_ptr<ServerIAPOrder> ServerStore::EndCurrentOrder() {
    // The function is taken out of the member before it is called, so it runs once. Without a
    // current order this does nothing and returns null, so callers need not check first.
    if (const auto uncover = std::exchange(_uncover, nullptr)) uncover();
    return std::exchange(CurrentOrder, nullptr);
}

void ServerStore::PurchaseIAP_RequestReceived(VanePackage& reply) {
    // This copy keeps the order alive even if CurrentOrder is cleared while the method runs.
    const std::shared_ptr<ServerIAPOrder> order = CurrentOrder;
    if (!order) return;
    const bool isOrder = reply.ResponseJSON.Has("order") && engine::Guard("an order", [&] {
                             order->UpdateFromJSON(reply.ResponseJSON["order"]);
                         });
    if (!isOrder) return engine::LogInfo("Missing order request.");
    if (!Purchaser || !::Purchaser::IsInitialized()) return ShowNotReady();
    // The handle links the order to the platform's later answers: TakeOrderOf searches by it. If
    // it is 0, no timer is started, and the end of the request lets the order go.
    order->Purchase = Purchaser->BuyProductID(order->VendorID, order->Payload);
    if (order->Purchase != 0) StartRoutine(LetGoOn(order));
}

// The platform may never answer: after a minute the player can go on.
engine::Routine ServerStore::LetGoOn(std::shared_ptr<ServerIAPOrder> order) {
    co_await engine::RealSeconds(LongestPayment);
    // The order moves to PendingOrders with its callback, so a late success can still call
    // `Bought`. If it was settled within the minute, or another has begun since, the comparison
    // fails and nothing is touched.
    if (CurrentOrder == order) PendingOrders[order->OrderID] = EndCurrentOrder();
}

// Only tells the player. The order and the loading screen are ended by the request's `Over`, as no
// purchase was begun.
void ServerStore::PurchaseIAP_RequestReceivedError(const VanePackage& reply) {
    PanelDB::AddLine("load", "hide load circle 6");
    if (reply.ErrorCode == "IAP")
        ShowError(InRed(reply.ErrorText) + "\nFor further assistance, write to: <nobr>" + ServiceMail +
                  "</nobr>");
    else
        ShowError(CodeAndText(reply) +
                  "\nThere was an error initiating the purchase. Please try again, and contact us at " +
                  ServiceMail + " if the problem persists.");
}

// ---- the purchase -----------------------------------------------------------------------------------------

std::shared_ptr<ServerIAPOrder> ServerStore::TakeOrderOf(const ::Purchaser::Purchase& purchase,
                                                         const std::string& outcome) {
    // An order whose request is still under way has the handle 0 too. Without this test, a
    // purchase that belongs to no order would take it.
    if (purchase.Handle == 0) return nullptr;
    if (CurrentOrder && CurrentOrder->Purchase == purchase.Handle) {
        engine::LogInfo(outcome + "CLEAR CURRENT ORDER");
        return EndCurrentOrder();
    }
    // The map is keyed by order ID, not by handle, hence the search. Extracting removes the entry
    // and hands the order to the caller, so one purchase cannot find it twice.
    const auto pending = std::ranges::find_if(
        PendingOrders, [&](const auto& each) { return each.second->Purchase == purchase.Handle; });
    return pending == PendingOrders.end() ? nullptr : PendingOrders.extract(pending).mapped();
}

void ServerStore::PurchaseIAP_Cancel(const ::Purchaser::Purchase& purchase) { TakeOrderOf(purchase); }

// No purchase is given here, so it is the current order that ends; pending ones stay.
void ServerStore::PurchaseIAP_PerformPurchaseError(const std::string& text) {
    EndCurrentOrder();
    ShowError(InRed(text) + "\nThere was an error performing your purchase.");
}

void ServerStore::PurchaseIAP_Delayed(const ::Purchaser::Purchase& purchase) {
    // Taking the order ends the loading screen, and putting it back keeps its callback for the
    // later validation. An order that was already pending returns under the same ID.
    if (const auto order = TakeOrderOf(purchase)) PendingOrders[order->OrderID] = order;
    ShowBox("Purchase",
            "You have paid, but the game server has not answered yet.\nYou will get what you bought "
            "as soon as it does.");
}

void ServerStore::PurchaseIAP_IsAnothers(const ::Purchaser::Purchase& purchase, const std::string& buyer) {
    // Unlike a delayed order, this one is not kept, so its `Bought` is not called.
    TakeOrderOf(purchase);
    ShowBox("Purchase", "You have paid nothing.\n" +
                            (buyer.empty() ? "Another player" : Util::Foreign(buyer)) +
                            " has bought this on this device, and must first sign in here to receive it. "
                            "After that you can buy it.");
}

void ServerStore::PurchaseIPA_VendorFailed(const ::Purchaser::Purchase& purchase, ::Purchaser::Failure why) {
    TakeOrderOf(purchase, "FAIL: ");
    ShowError("In-app purchase failed: " + engine::EnumName(why));
}

void ServerStore::PurchaseIAP_ValidationReceived(VanePackage& reply, const ::Purchaser::Purchase& purchase,
                                                 bool valid) {
    // Taken before the result is looked at, so the wait ends for a refused purchase as well.
    std::shared_ptr<ServerIAPOrder> order = TakeOrderOf(purchase);
    const engine::Json& answer = reply.ResponseJSON;
    if (!valid) {
        // The server may have settled the purchase in an earlier run of the game, which has missed the
        // answer: the player is told now what he got. If the purchase is not his, the answer lists no goods.
        if (purchase.Handle == 0 && !Buyers::Of(purchase)) return ShowGoods(answer);
        return ShowError("Your purchase could not be validated.");
    }
    // No order is found if, for example, the purchase was begun in an earlier run. One read from
    // the answer lets listeners know what was bought, but it has no `Bought` to call.
    if (!order && answer.Has("order")) {
        order = std::make_shared<ServerIAPOrder>();
        if (!engine::Guard("an order", [&] { order->UpdateFromJSON(answer["order"]); })) order = nullptr;
    }
    ShowGoods(answer);
    RefreshProductInfo();
    CurrencyBar::Instance().RefreshCurrencies();
    // The store no longer holds the order, so it may be gone once this method returns: listeners
    // must not keep the pointer. They run before the buyer's own callback.
    OnPurchaseSucces.Raise(order.get());
    if (order && order->Bought) order->Bought();
}

void ServerStore::PurchaseIAP_ValidationReceivedError(const VanePackage* package,
                                                      const ::Purchaser::Purchase& purchase,
                                                      ::Purchaser::Failure why) {
    TakeOrderOf(purchase, "FAIL: ");
    // The player's own cancelling needs no message. If the server has sent a package, its error is
    // shown whatever `why` says.
    if (!package && why == ::Purchaser::Failure::Cancelled) return;
    ShowError((package ? CodeAndText(*package) : InRed(engine::EnumName(why))) +
              "\nThere was an error validating your purchase.");
}

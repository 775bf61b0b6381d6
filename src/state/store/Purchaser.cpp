/*
 * Takes a purchase from the player's wish to the server's verdict and back to the platform.
 * BuyProductID notes the buyer and starts the purchase; the platform answers through OnBought or
 * OnBuyFailed, and OnBought hands the receipt to Validate. A reply with a verdict ends in
 * ValidationReceived, while a lost one goes through ValidationLost and ValidateLater back to
 * Validate with a higher count. `_underWay` holds a purchase's key through all these tries, so
 * that the same purchase, offered again, doesn't start a second chain. The store is fetched from
 * Records at each step, because it may be null by the time an answer comes.
 */
#include "state/store/Purchaser.h"

#include "engine/authored/Registry.h"
#include "foundation/device/PanelDB.h"
#include "net/package/VanePackage.h"
#include "net/reporting/AttributionManager.h"
#include "state/store/Buyers.h"
#include "state/store/ServerStore.h"
#include "state/upward/GameView.h"
#include "state/upward/Records.h"

#include <algorithm>
#include <utility>

AUTHORED(Purchaser, Component);

using engine::PurchaseService;

namespace {

// Leaves out products without a vendor id and those the platform knows already. Before the
// platform is ready ProductExists is false for each product, so the first call passes on
// everything that has a vendor id.
std::vector<PurchaseService::Product> ForPlatform(const RecordList<ServerIAPProduct>& products) {
    std::vector<PurchaseService::Product> added;
    for (const auto& product : products) {
        if (product->VendorID.empty()) continue;
        const bool exists = Purchaser::ProductExists(product->VendorID);
        engine::LogInfo((exists ? "ADD PRODUCT - ALREADY EXISTS: " : "ADD PRODUCT: ") + product->Name + " " +
                        product->VendorID);
        if (!exists) added.push_back({product->VendorID, product->Consumable});
    }
    return added;
}

// Seconds between two requests to settle a purchase. Only the second request follows without a pause.
constexpr double ShortestPause = 5, LongestPause = 300;

// The number has no space in it, so the first space parts the two values: handle 12 with receipt
// "3" gives "12 3", handle 1 with receipt "23" gives "1 23".
std::string KeyOf(const Purchaser::Purchase& purchase) {
    return std::to_string(purchase.Handle) + " " + purchase.Receipt;
}

void LogProducts() {
    const ServerStore* store = Records::Store();
    if (!store) return;
    std::string list = "PRODUCTLIST:";
    for (const auto& [id, product] : store->Products_All) {
        if (product->VendorID.empty()) continue;
        const PurchaseService::Price price = PurchaseService::Instance().PriceOf(product->VendorID);
        list += "\n" + product->VendorID + " : " + (price.Available ? "OK" : "-") + " : " + price.Text;
    }
    engine::LogInfo(list);
}

// The note of the buyer is needed for as long as the purchase is unconfirmed, so the two end
// together.
void Confirm(const Purchaser::Purchase& purchase) {
    PurchaseService::Instance().Confirm(purchase);
    Buyers::Forget(purchase.Product, purchase.Payload);
}

void NoteStep(const char* step) { PanelDB::AddLine("load", std::string("hide load circle ") + step); }

}  // namespace

// ---- products ---------------------------------------------------------------------------------------------

void Purchaser::InitializePurchasing(const RecordList<ServerIAPProduct>& products) {
    // The platform's store outlives the scene: it may be running already.
    if (IsInitialized()) {
        AddProducts(products);
        // The last scene may have ended before the server had settled a purchase.
        if (!std::exchange(_knowsUnconfirmed, true)) PurchaseService::Instance().TellUnconfirmed();
        return;
    }
    // Set here too: a later call on this component, once the platform is ready, then only adds
    // products and doesn't ask for the unconfirmed purchases.
    _knowsUnconfirmed = true;
    engine::LogInfo("INITIALIZE IAP");
    PurchaseService::Instance().Initialise(ForPlatform(products));
}

void Purchaser::AddProducts(const RecordList<ServerIAPProduct>& products) {
    if (!IsInitialized()) return;
    if (auto added = ForPlatform(products); !added.empty()) {
        PurchaseService::Instance().Add(std::move(added));
        engine::LogInfo("PRODUCTS ADDED");
        LogProducts();
    }
    // Raised even if the platform has learnt nothing new, since known products may have changed
    // and ServerStore works out their `Extra` again on this event.
    OnProductsUpdated.Raise();
}

// False until the platform is ready. Prices then read "?" and -1, and ServerStore takes a negative
// price as unknown.
bool Purchaser::ProductExists(const std::string& product) {
    return IsInitialized() && PurchaseService::Instance().PriceOf(product).Available;
}
std::string Purchaser::ProductPrice(const std::string& product) const {
    return ProductExists(product) ? PurchaseService::Instance().PriceOf(product).Text : "?";
}
double Purchaser::ProductPriceFloat(const std::string& product) const {
    return ProductExists(product) ? PurchaseService::Instance().PriceOf(product).Number : -1;
}

void Purchaser::OnStoreReady(bool success) {
    if (!success)
        return engine::LogWarning("OnInitializeFailed InitializationFailureReason:" +
                                  engine::EnumName(Failure::Unavailable));
    engine::LogInfo("OnInitialized: PASS");
    LogProducts();
    OnProductsUpdated.Raise();
}

// ---- buying -----------------------------------------------------------------------------------------------

uint64_t Purchaser::BuyProductID(const std::string& product, const std::string& payload) {
    // The first fault that applies is the one shown. The test for readiness must come first,
    // because ProductExists is false without it too and would give the wrong reason.
    const char* fault = !IsInitialized()  ? "Purchase system not initialized."
                        : product.empty() ? "Not purchasing product, product not found."
                        : !ProductExists(product)
                            ? "Not purchasing product, either is not found or is not available for purchase."
                            : nullptr;
    if (fault) {
        if (ServerStore* store = Records::Store()) store->PurchaseIAP_PerformPurchaseError(fault);
        return 0;
    }
    engine::LogInfo("Purchasing product asychronously: '" + product + "' '" + payload + "'");
    // Noted before the purchase starts, so that OnBought can find the buyer however soon the
    // platform answers.
    Buyers::Note(product, payload);
    return PurchaseService::Instance().Buy(product, payload);
}

// A purchase without a known buyer is settled for whoever is playing now. If the buyer is known
// but not playing, the purchase stays unconfirmed and nothing is sent to the server.
void Purchaser::OnBought(const Purchase& purchase) {
    if (const auto buyer = Buyers::Of(purchase); buyer && !buyer->IsPlaying())
        return engine::LogInfo("The purchase of '" + purchase.Product + "' waits for whoever has paid it");
    ServerStore* store = Records::Store();
    // Here the product is owned already, so the platform gets its confirmation without a request
    // to the server.
    if (store && store->IsProductOwned(purchase.Product)) {
        engine::LogInfo("SKIP SERVER VERIFICATION: Product '" + purchase.Product + "' already owned.");
        NoteStep("3");
        store->PurchaseIAP_Cancel(purchase);
        return Confirm(purchase);
    }
    // Must come before the key is inserted: a key without a request would make a later offer of
    // this purchase look as if it were under way.
    if (!Records::Instance) return;
    if (!_underWay.insert(KeyOf(purchase)).second) {
        NoteStep("3");
        if (store) store->PurchaseIAP_Delayed(purchase);
        return;
    }
    Validate(purchase, 0);
}

// `tries` counts the requests already made for this purchase: 0 for the first, 1 for the one that
// follows at once.
void Purchaser::Validate(const Purchase& purchase, int tries) {
    engine::LogInfo("ProcessPurchase: " + purchase.Product);
    const PackagePointer package = VanePackage::Make("play", OrderKind::Payment);
    package->AddValue("a", "iap");
    package->AddValue("action", "val");
    package->AddValue("productid", purchase.Product);
    package->AddValue("type", "googlePlay");
    package->AddPostValue("receipt", purchase.Receipt);
    const ServerStore* shop = Records::Store();
    // A purchase left over from earlier is settled without this message, unless it is for the
    // product of the current order.
    if (shop && shop->CurrentOrder && shop->CurrentOrder->VendorID == purchase.Product)
        package->ProcessingMessage = "Processing purchase...";
    if (const int32_t game = GameView::Instance().BattleOfPremiumOffer(); game > 0)
        package->AddValue("gid", game);
    package->CallbackSuccess = [self = engine::Ref(*this), purchase, tries](VanePackage& reply) {
        // The component may be gone when the reply comes. ValidationReceived is static, so the
        // purchase is confirmed even then; only the key needs the component.
        if (self) self->_underWay.erase(KeyOf(purchase));
        ValidationReceived(reply, purchase, tries > 0);
    };
    package->CallbackError = [self = engine::Ref(*this), purchase, tries](VanePackage& reply) {
        // The key stays in `_underWay` while the request is tried again. Other errors are final
        // for this chain: the key goes, the purchase stays unconfirmed, and a later offer of it
        // can start anew.
        if (self && (reply.IsOutcomeUnknown() || reply.WasNeverDone()))
            return self->ValidationLost(purchase, tries);
        if (self) self->_underWay.erase(KeyOf(purchase));
        NoteStep("5");
        if (ServerStore* failed = Records::Store())
            failed->PurchaseIAP_ValidationReceivedError(&reply, purchase, Failure::Other);
    };
    Records::Instance->Send(package);
}

// The player has paid. After the second try he can go on playing, and is told that the goods will come.
void Purchaser::ValidationLost(const Purchase& purchase, int tries) {
    if (tries == 0) return Validate(purchase, 1);
    // Tested for one value, so the player is told of the delay once and not after each further
    // try.
    if (tries == 1) {
        NoteStep("5");
        if (ServerStore* store = Records::Store()) store->PurchaseIAP_Delayed(purchase);
    }
    StartRoutine(ValidateLater(purchase, tries));
}

// Takes the purchase by value, because the routine runs on after the caller's reference has ended.
engine::Routine Purchaser::ValidateLater(Purchase purchase, int tries) {
    // The pause grows by 5 seconds with each try: 5 after the second request, 10 after the third,
    // and 300 from the 61st on.
    co_await engine::RealSeconds(std::min(ShortestPause * tries, LongestPause));
    if (Records::Instance) Validate(purchase, tries + 1);
}

// "complete" counts as success only when `again` is set: the lost reply to an earlier request may
// have been the one that settled it. At a first request it still confirms the purchase, but
// `valid` stays false. With neither sign the purchase remains unconfirmed.
void Purchaser::ValidationReceived(VanePackage& reply, const Purchase& purchase, bool again) {
    const bool isSettled = reply.ResponseJSON["rejectAction"].View() == "complete";
    // The server has settled the purchase at an earlier request: the player has what he has paid for.
    const bool valid = reply.ResponseJSON["orderValidated"].Int() == 1 || (again && isSettled);
    engine::LogInfo("PURCHASE VALIDATION: " + purchase.Product + " : " + (valid ? "OK" : "FAILED"));
    if (valid || isSettled) Confirm(purchase);
    if (valid && AttributionManager::Instance) AttributionManager::Instance->Event_IAP(purchase.Product);
    NoteStep("4");
    if (ServerStore* store = Records::Store()) store->PurchaseIAP_ValidationReceived(reply, purchase, valid);
}

void Purchaser::OnBuyFailed(const Purchase& purchase, Failure why) {
    engine::LogWarning("OnPurchaseFailed: FAIL. Product: '" + purchase.Product +
                       "', PurchaseFailureReason: " + engine::EnumName(why));
    if (why == Failure::Duplicate) return OnDuplicate(purchase);
    // A pending purchase may still be paid, so its buyer must remain known for OnBought.
    if (why != Failure::Pending) Buyers::Forget(purchase.Product, purchase.Payload);
    if (ServerStore* store = Records::Store())
        store->PurchaseIAP_ValidationReceivedError(nullptr, purchase, why);
}

// The platform has taken no money: an earlier purchase is not confirmed yet, maybe that of another player.
void Purchaser::OnDuplicate(const Purchase& purchase) {
    ServerStore* store = Records::Store();
    // No money was taken for this order, so its note goes first. Otherwise OfProduct could return
    // the present player for a purchase that never came about.
    if (store && store->CurrentOrder) Buyers::Forget(purchase.Product, store->CurrentOrder->Payload);
    const auto buyer = Buyers::OfProduct(purchase.Product);
    // With no other player waiting, the earlier purchase is treated as just bought, which sends it
    // to the server or confirms it if the product is owned.
    if (!buyer || buyer->IsPlaying()) return OnBought(purchase);
    if (store) store->PurchaseIAP_IsAnothers(purchase, buyer->Name);
}

void Purchaser::RestorePurchases() {
    // A request made too early is dropped, not kept until the platform is ready.
    if (!IsInitialized()) return engine::LogInfo("RestorePurchases FAIL. Not initialized.");
    engine::LogInfo("RestorePurchases started ...");
    PurchaseService::Instance().Restore();
}
void Purchaser::OnRestored(bool success) {
    engine::LogInfo(std::string("RestorePurchases continuing: ") + (success ? "True" : "False") +
                    ". If no further messages, no purchases available to restore.");
}

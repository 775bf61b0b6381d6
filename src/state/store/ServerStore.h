#pragma once
#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "foundation/time/Timer.h"
#include "state/store/Purchaser.h"
#include "state/store/ServerIAPOrder.h"
#include "state/store/ServerIAPProduct.h"
#include "state/sync/NextTry.h"

#include <functional>
#include <map>
#include <set>

// What the player can buy: shelves of cards for money of the game, stocked anew by the server, and products
// for real money.
class ServerStore : public engine::Component, public IJSONSerializable {
  public:
    engine::Event<> StoreUpdating{}, StoreUpdated{}, StoreViewed{};
    engine::Event<const ServerIAPOrder*> OnPurchaseSucces{};  // null if the order is not known

    void Initialize();  // after the sign-in: reads from the device when the store was last viewed and stocked
    void UpdateFromJSON(const engine::Json& section, const JSONOptions& options = {}) override;
    void SmallUpdateFromJSON(const engine::Json& update);
    bool RefreshStore();  // false if no request was sent, as when the store is already being loaded
    void MarkAsViewed();

    // ---- shelves ----
    engine::OrderedMap<std::string, RecordList<ServerCard>> StoreCards{};
    std::string UnlockText{};                            // what the merchant says in the store
    int32_t RefreshCostGeneral = 0, RefreshCostWar = 0;  // price of new stock, in gems
    int32_t Filling = 0;  // number of the current stock; 0 if the server sends no such number
    std::shared_ptr<Timer> RefreshTimer = std::make_shared<Timer>();
    engine::Clock::Ticks LastUpdated = 0, LastViewed = 0, LastNewInventory = 0;
    bool Ready = false, Loading = false;
    bool HasFailed() const { return !Ready && _nextTry.IsPlanned(); }  // the last request has failed

    // ---- products ----
    std::shared_ptr<ServerIAPProduct> GetProduct(int32_t id) const { return Products_All.Get(id); }
    std::shared_ptr<ServerIAPProduct> Product_PremiumAccount() const { return GetProduct(_premiumAccountID); }
    std::shared_ptr<ServerIAPProduct> Product_StarterPack() const { return GetProduct(_starterPackID); }
    bool IsProductOwned(const std::string& vendorID) const { return _ownedProducts.contains(vendorID); }
    std::shared_ptr<ServerIAPProduct> GetProductAfterWin() {
        return std::exchange(_productShowAfterWin, nullptr);
    }
    // An offer to be shown between two screens. Null most of the time, so that offers are rare.
    std::shared_ptr<ServerIAPProduct> GetProductInterstitial(const std::string& location);
    void ResetProductInterstitial();
    std::shared_ptr<ServerIAPProduct> GetFrontPromotionProduct() const;
    std::shared_ptr<Timer> LowestTimer() const;  // timer of the offer that ends next; may be null
    RecordList<ServerCard> GetGemProductsAsCards() const;
    RecordList<ServerCard> GetMiscProductsAsCards() const;
    void RefreshProductInfo();

    RecordTable<ServerIAPProduct> Products_All{};
    RecordList<ServerIAPProduct> Products_Gems{}, Products_Misc{};

    float IAPInterstitialInterval = 600;  // seconds between two offers
    int IAPInterstitialMinScreensShown = 3;
    int PromotionProgressMin = 4;
    float PromotionDurationMins = 10;
    std::string ServiceMail{};

    // ---- buying for real money, one order at a time (ServerStoreBuying.cpp) ----
    void PurchaseIAP(std::function<void()> bought, int32_t product);
    void PurchasePremium(std::function<void()> bought, int32_t game);
    void PurchaseGems();

    std::shared_ptr<ServerIAPOrder> CurrentOrder{};  // the order that the player waits for; may be null
    // Orders that the player no longer waits for: a late answer finds them here.
    std::map<std::string, std::shared_ptr<ServerIAPOrder>> PendingOrders{};
    engine::Ref<::Purchaser> Purchaser{};

    void PurchaseIAP_Cancel(const ::Purchaser::Purchase& purchase);
    void PurchaseIAP_ValidationReceived(VanePackage& reply, const ::Purchaser::Purchase& purchase,
                                        bool valid);
    // `package` is null if the platform has refused the purchase.
    void PurchaseIAP_ValidationReceivedError(const VanePackage* package,
                                             const ::Purchaser::Purchase& purchase, ::Purchaser::Failure why);
    void PurchaseIPA_VendorFailed(const ::Purchaser::Purchase& purchase, ::Purchaser::Failure why);
    void PurchaseIAP_PerformPurchaseError(const std::string& text);
    // The player has paid, but the server has not settled the purchase yet.
    void PurchaseIAP_Delayed(const ::Purchaser::Purchase& purchase);
    // Another player of this device has paid for the same product, and has not got it yet.
    void PurchaseIAP_IsAnothers(const ::Purchaser::Purchase& purchase, const std::string& buyer);

    void OnCreated() override;
    void OnStarted() override;
    void OnFrame() override;

  private:
    void ReadShelf(const std::string& shelf, const engine::Json& entries);
    void UpdateIAPFromJSON(const engine::Json& products);
    void SmallUpdateIAPFromJSON(const engine::Json& products);
    void AddSpecial(const engine::Json& product, int32_t& id);
    void StoreInfoReceived(const VanePackage& reply);
    void Failed();
    void Save() const;
    bool IsHidden(const ServerIAPProduct& product) const;

    void PurchaseIAP_SendRequest(std::function<void()> bought, std::shared_ptr<ServerIAPOrder> order);
    void PurchaseIAP_RequestReceived(VanePackage& reply);
    void PurchaseIAP_RequestReceivedError(const VanePackage& reply);
    std::shared_ptr<ServerIAPOrder> EndCurrentOrder();
    engine::Routine LetGoOn(std::shared_ptr<ServerIAPOrder> order);
    std::shared_ptr<ServerIAPOrder> TakeOrderOf(const ::Purchaser::Purchase& purchase,
                                                const std::string& outcome = "");

    int32_t _premiumAccountID = -1, _starterPackID = -1;
    std::shared_ptr<ServerIAPProduct> _productShowAfterWin{};
    std::set<std::string> _ownedProducts{};  // their ids in the platform's store
    double _lastProductInterstitial = -1;
    int _productInterstitialRequests = 0;
    int _promoRandom = 0;  // random shift of the promotions' times, in minutes
    NextTry _nextTry{};
    std::function<void()> _uncover{};  // ends the wait for the current order
};

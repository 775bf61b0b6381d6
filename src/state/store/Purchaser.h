#pragma once
#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "engine/device/Purchases.h"
#include "state/store/ServerIAPProduct.h"

#include <set>
#include <string>

class VanePackage;

// Stands between the platform's store, which takes the money, and the game server, which checks a purchase
// and gives the goods. A purchase is confirmed to the platform only when the server has settled it, or lists
// the product as owned; the server is asked until it answers, also after a restart. A purchase of another
// player of this device waits until he signs in.
class Purchaser : public engine::Component, public engine::PurchaseService::Listener {
  public:
    using Purchase = engine::PurchaseService::Purchase;
    using Failure = engine::PurchaseService::Failure;
    engine::Event<> OnProductsUpdated{};

    static bool IsInitialized() { return engine::PurchaseService::Instance().IsReady(); }
    void InitializePurchasing(const RecordList<ServerIAPProduct>& products);
    void AddProducts(const RecordList<ServerIAPProduct>& products);
    // Returns the number of the purchase. 0: none was started, and ServerStore has shown why.
    uint64_t BuyProductID(const std::string& product, const std::string& payload);
    static bool ProductExists(const std::string& product);
    std::string ProductPrice(const std::string& product) const;
    double ProductPriceFloat(const std::string& product) const;
    void RestorePurchases();

    void OnCreated() override { engine::PurchaseService::Instance().SetListener(this); }
    void OnDestroyed() override { engine::PurchaseService::Instance().SetListener(nullptr); }

    void OnStoreReady(bool success) override;
    void OnBought(const Purchase& purchase) override;
    void OnBuyFailed(const Purchase& purchase, Failure why) override;
    void OnRestored(bool success) override;

  private:
    void OnDuplicate(const Purchase& purchase);
    // Asks the server to settle the purchase, again if the answer is lost: a receipt is settled only once.
    void Validate(const Purchase& purchase, int tries);
    void ValidationLost(const Purchase& purchase, int tries);
    engine::Routine ValidateLater(Purchase purchase, int tries);
    static void ValidationReceived(VanePackage& reply, const Purchase& purchase, bool again);

    bool _knowsUnconfirmed = false;
    std::set<std::string> _underWay{};  // purchases that the server has not answered yet
};

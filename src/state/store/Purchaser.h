#pragma once
#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "engine/device/Purchases.h"
#include "state/store/ServerIAPProduct.h"

#include <set>
#include <string>

class VanePackage;

// Between the platform's store, which takes the money, and the game server, which knows whether a purchase is
// genuine and what it gives. Only what the server has settled is confirmed to the platform; it is asked until
// it has answered, in this run and after the next start. What somebody else has bought here waits for him.
class Purchaser : public engine::Component, public engine::PurchaseService::Listener {
  public:
    using Purchase = engine::PurchaseService::Purchase;
    using Failure = engine::PurchaseService::Failure;
    engine::Event<> OnProductsUpdated{};

    static bool IsInitialized() { return engine::PurchaseService::Instance().IsReady(); }
    void InitializePurchasing(const RecordList<ServerIAPProduct>& products);
    void AddProducts(const RecordList<ServerIAPProduct>& products);
    // The running purchase; 0 when none was started, which the store has then been told.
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
    // Has the server settle it, and asks again when the answer is lost: a receipt is settled only once.
    void Validate(const Purchase& purchase, int tries);
    void ValidationLost(const Purchase& purchase, int tries);
    engine::Routine ValidateLater(Purchase purchase, int tries);
    static void ValidationReceived(VanePackage& reply, const Purchase& purchase, bool again);

    bool _knowsUnconfirmed = false;
    std::set<std::string> _underWay{};  // purchases that the server has not answered yet
};

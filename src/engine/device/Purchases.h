#pragma once
#include "engine/data/EnumNames.h"

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <vector>

namespace engine {

// The platform's store. Results name the handle that Buy returns, so they never come before Buy has returned.
// A purchase that was not confirmed is reported again after the next start, and by TellUnconfirmed.
class PurchaseService {
  public:
    struct Product {
        std::string Id{};
        bool Consumable = true;
    };
    struct Price {
        bool Available = false;
        std::string Text{};  // "4,99 EUR"
        double Number = 0;
        std::string Currency{};
    };
    struct Purchase {
        uint64_t Handle = 0;  // 0: an unconfirmed purchase that is reported again
        std::string Product{}, Payload{}, Receipt{};
    };
    // Duplicate: the product was paid before, but never confirmed, and can still be delivered.
    enum class Failure { Cancelled, Unavailable, Pending, Duplicate, Other };
    struct Listener {
        virtual ~Listener() = default;
        virtual void OnStoreReady(bool success) = 0;
        virtual void OnBought(const Purchase& purchase) = 0;
        virtual void OnBuyFailed(const Purchase& purchase, Failure why) = 0;
        virtual void OnRestored(bool success) = 0;
    };

    virtual ~PurchaseService() = default;
    // Starts the store. May be called again, with further products, before the store is ready.
    virtual void Initialise(std::vector<Product> products) = 0;
    virtual bool IsReady() const = 0;
    virtual void Add(std::vector<Product> products) = 0;
    virtual Price PriceOf(const std::string& product) const = 0;
    virtual uint64_t Buy(const std::string& product, const std::string& payload) = 0;
    virtual void Confirm(const Purchase& purchase) = 0;
    virtual void TellUnconfirmed() {}  // calls OnBought for each unconfirmed purchase
    virtual void Restore() = 0;
    void SetListener(Listener* listener) { _listener = listener; }

    // The store of a desktop computer sells everything for play money at once, and remembers unconfirmed
    // purchases.
    static PurchaseService& Instance();
    static void Use(std::unique_ptr<PurchaseService> service);

  protected:
    Listener* _listener = nullptr;
};
ENUM_NAMES(PurchaseService::Failure, Cancelled, Unavailable, Pending, Duplicate, Other)

}  // namespace engine

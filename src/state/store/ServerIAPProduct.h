#pragma once
#include "state/cards/ServerCard.h"

class Timer;

// A product that is sold for real money, shown as a card.
class ServerIAPProduct : public ServerCard, public IJSONSerializableInt {
  public:
    ServerIAPProduct() : ServerCard(CardType::IAP) {}
    explicit ServerIAPProduct(const engine::Json& node) : ServerIAPProduct() {
        ServerIAPProduct::UpdateFromJSON(node);
    }
    void UpdateFromJSON(const engine::Json& node, const JSONOptions& options = {}) override;
    void SetID(int32_t id) override { ProductID = id; }

    bool IsInstantBuy() const { return TypeIAP == "gems"; }  // other products show an offer first
    bool IsOver() const;                                     // a limited offer whose time has run out
    std::string PriceString() const;                         // price in the platform's store; "?" if unknown
    double PriceDecimal() const;                             // -1 when unknown

    std::shared_ptr<ServerCard> GetAsServerCard() const;
    static RecordList<ServerCard> ListToCards(const RecordList<ServerIAPProduct>& products);

    int32_t ProductID = 0;
    std::string TypeIAP{};  // "gems", "gemsTime", "premium", "progress", "starter" or another
    float RealPrice = 0;
    bool CanBuy = false, Consumable = false;
    std::shared_ptr<Timer> ExpireTimer{};  // may be null
    int32_t GemsTotal = 0;
    int32_t Extra = 0;  // how many per cent more gems it gives for the same price than the worst offer
    float GemRatio = 0;
    std::string VendorID{};  // the product's id in the platform's store
    engine::Json ItemsJSON{};
};

template <>
struct JSONTraits<ServerIAPProduct> : PlainTraits {};

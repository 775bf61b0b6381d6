#pragma once
#include "engine/device/Purchases.h"

#include <optional>
#include <string>

// Remembers which player has bought what on this device. Several players may share one account of the
// platform's store, which offers an unconfirmed purchase to any of them.
namespace Buyers {

using Purchase = engine::PurchaseService::Purchase;
struct Buyer {
    int32_t UserID = -1;
    std::string Name{};
    bool IsPlaying() const;
};

void Note(const std::string& product, const std::string& payload);  // called before the player pays
void Forget(const std::string& product, const std::string& payload);
// Returns none if the purchase was made on another device, or has been confirmed since.
std::optional<Buyer> Of(const Purchase& purchase);
std::optional<Buyer> OfProduct(const std::string& product);  // the buyer who has waited longest

}  // namespace Buyers

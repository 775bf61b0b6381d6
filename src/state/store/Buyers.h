#pragma once
#include "engine/device/Purchases.h"

#include <optional>
#include <string>

// Who has bought what on this device. Several may play here with one account of the platform's store, which
// hands a purchase to a player who is there until it is confirmed.
namespace Buyers {

using Purchase = engine::PurchaseService::Purchase;
struct Buyer {
    int32_t UserID = -1;
    std::string Name{};
    bool IsPlaying() const;
};

void Note(const std::string& product, const std::string& payload);  // the player, before he pays
void Forget(const std::string& product, const std::string& payload);
// None for one of another device, or of before this was noted.
std::optional<Buyer> Of(const Purchase& purchase);
std::optional<Buyer> OfProduct(const std::string& product);  // a player who has waited longest for it

}  // namespace Buyers

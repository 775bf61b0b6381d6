#pragma once
#include "base/Json.h"

#include <cstdint>
#include <filesystem>
#include <string>

class CardList;
struct Profile;
struct Request;

// The merchant: shelves of cards for money of the game, which he fills anew every few hours for each player,
// and products for real money.
class Store {
  public:
    Store(const std::filesystem::path& world, const CardList& cards);

    // The goods that lie there then, by a number that goes up when they are replaced.
    std::int64_t FillingAt(std::int64_t now) const { return now / _period; }
    // "store", as clients read it.
    Json Section(Request& request) const;
    // Buys from a shelf, or has it filled anew for gems.
    Json Trade(Request& request) const;
    // Takes an order for a product, and hands its goods over for the receipt of the platform's store.
    Json Sell(Request& request) const;

  private:
    // What lies on a shelf, each with the stock that is left: "a", -1 without an end.
    const Json& Shelf(Request& request, const std::string& name) const;
    // With other goods than lie there now, as long as there are any.
    void Fill(Request& request, const std::string& name) const;
    bool HasForGood(const Profile& player, const Json& good) const;
    Json Buy(Request& request) const;

    // ---- products (StoreProducts.cpp) ----
    Json Products(const Request& request) const;
    Json Offer(const Request& request, const Json& product) const;
    Json Product(int id, const std::string& vendorID) const;  // by either name; or null
    Json HandOver(Request& request, const Json& product) const;
    Json Validate(Request& request) const;

    const CardList& _cards;
    Json _authored{};
    std::int64_t _period = 0;  // seconds from one filling to the next
};

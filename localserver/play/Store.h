#pragma once
#include "base/Json.h"

#include <cstdint>
#include <filesystem>
#include <string>

class CardList;
struct Profile;
struct Request;

// The shop. Its shelves sell cards and packs for money of the game: each player has his own goods there, and
// gets new ones every few hours. Products are sold for real money.
class Store {
  public:
    Store(const std::filesystem::path& world, const CardList& cards);

    // The number of the stock at this time, which goes up each time that the goods are replaced.
    std::int64_t FillingAt(std::int64_t now) const { return now / _period; }
    // The section "store" for clients.
    Json Section(Request& request) const;
    // Buys from a shelf, or pays gems for new goods on it.
    Json Trade(Request& request) const;
    // Takes an order for a product, and hands its goods over for the receipt of the platform's store.
    Json Sell(Request& request) const;

  private:
    // The goods of a shelf with their stock "a"; -1 is unlimited.
    const Json& Shelf(Request& request, const std::string& name) const;
    // Fills the shelf, if possible with goods that it does not have now.
    void Fill(Request& request, const std::string& name) const;
    bool HasForGood(const Profile& player, const Json& good) const;
    Json Buy(Request& request) const;

    // ---- products (StoreProducts.cpp) ----
    Json Products(const Request& request) const;
    Json Offer(const Request& request, const Json& product) const;
    // Finds a product by its id or its name in the platform's store; null without one.
    Json Product(int id, const std::string& vendorID) const;
    Json HandOver(Request& request, const Json& product) const;
    Json Validate(Request& request) const;

    const CardList& _cards;
    Json _authored{};
    std::int64_t _period = 0;  // seconds after which the goods are replaced
};

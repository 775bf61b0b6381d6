#pragma once
#include <algorithm>
#include <array>
#include <cstdint>
#include <string>

// What a hero of a deck wears: the card ids of a weapon, of armour or other gear, and a third place. 0:
// empty.
class ServerHeroEquipment {
  public:
    static constexpr int Places = 3;

    ServerHeroEquipment() = default;
    ServerHeroEquipment(int32_t first, int32_t second, int32_t third) : _cards{first, second, third} {}
    static ServerHeroEquipment Read(const std::string& text);  // "201,0,0"

    int32_t GetCardID(int place) const { return Has(place) ? _cards[static_cast<size_t>(place)] : 0; }
    void SetCardID(int place, int32_t card) {
        if (Has(place)) _cards[static_cast<size_t>(place)] = card;
    }
    int32_t GetCardCount(int32_t card) const {
        return static_cast<int32_t>(std::count(_cards.begin(), _cards.end(), card));
    }
    void Clear() { _cards = {}; }
    std::string ToString() const;  // in the form that Read takes
    bool operator==(const ServerHeroEquipment&) const = default;

  private:
    static bool Has(int place) { return place >= 0 && place < Places; }
    std::array<int32_t, Places> _cards{};
};

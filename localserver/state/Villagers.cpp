#include "state/Villagers.h"

#include <algorithm>
#include <array>

namespace {

constexpr int MostLevel = 15;
constexpr int Full = 5, Proud = 6;  // the ids of a clan that is full, and of one that asks for a war score
constexpr int ProudFrom = 45;       // villagers from this strength on are in clan `Proud`

int NumberOf(int userID) { return userID - Villagers::FirstID; }

}  // namespace

int Villagers::StrengthOf(int userID) { return (NumberOf(userID) * 37 + 11) % Number; }

std::array<int, 3> Villagers::HeroesOf(int userID) {
    constexpr int First = 11, Kinds = 5;
    const int number = NumberOf(userID);
    return {First + number % Kinds, First + (number + 1) % Kinds, First + (number + 3) % Kinds};
}

int Villagers::LevelOf(int userID) {
    return LeastLevel + StrengthOf(userID) * (MostLevel - LeastLevel) / (Number - 1);
}

std::int64_t Villagers::ScoreOf(int userID) {
    return 900 + std::int64_t{25} * StrengthOf(userID) + NumberOf(userID) % 20;
}

std::int64_t Villagers::PointsOf(int userID, std::int64_t event) {
    return std::int64_t{5} * ((NumberOf(userID) * 23 + event * 17) % Number) + 10;
}

int Villagers::ClanOf(int userID) {
    const int strength = StrengthOf(userID);
    if (strength % 3 == 0) return Full;
    if (strength >= ProudFrom) return Proud;
    return (strength / 3 * 2 + strength % 3 - 1) % Full;
}

int Villagers::LastSeen(int userID, std::int64_t now) {
    constexpr std::int64_t Hour = 3600;
    return int((now / Hour + NumberOf(userID) * 7) % 30 * Hour);
}

std::string Villagers::NameOf(int userID) const {
    if (const auto given = _names.find(userID); given != _names.end()) return given->second;
    const auto number = std::size_t(NumberOf(userID)), names = _authored["names"].Size();
    return names == 0 ? ""
                      : _authored["names"].At(number % names).Text() + " of " +
                            _authored["places"].At(number / names).Text();
}

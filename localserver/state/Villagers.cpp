#include "state/Villagers.h"

#include <algorithm>
#include <array>

namespace {

constexpr int SameLevels = 15, Levels = 3;  // 15 villagers of neighbouring strength share 3 levels
constexpr int FirstKeep = 501, Keeps = 4;   // the card of the first battlefield, and how many there are
constexpr int Full = 5, Proud = 6;  // the ids of a clan that is full, and of one that asks for a war score
constexpr int ProudFrom = 45;       // villagers from this strength on are in `Proud`, if not in `Full`

int NumberOf(int userID) { return userID - Villagers::FirstID; }

}  // namespace

int Villagers::StrengthOf(int userID) { return (NumberOf(userID) * 37 + 11) % Number; }

std::array<int, 3> Villagers::HeroesOf(int userID) {
    constexpr int First = 11, Kinds = 5;
    const int strength = StrengthOf(userID), face = 2 * strength + 2 * (strength / SameLevels);
    return {First + face % Kinds, First + (face + 1) % Kinds, First + (face + 3) % Kinds};
}

int Villagers::LevelOf(int userID) {
    const int strength = StrengthOf(userID);
    return LeastLevel + Levels * (strength / SameLevels) + strength % Levels;
}

int Villagers::KeepOf(int userID) { return FirstKeep + StrengthOf(userID) % Keeps; }

int Villagers::StashOf(int userID) {
    constexpr int OfLevel = 20, Step = 40;
    const int wealth = 2 * StrengthOf(userID) % 5 - 2;  // from -2 to 2, in another order than strength
    return 100 + OfLevel * LevelOf(userID) + Step * wealth;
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

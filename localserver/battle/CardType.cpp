/*
 * Turns the type code of a card into its kind by an exact search through a fixed table: "w" gives
 * Weapon, while "W" or an empty text gives None.
 */
#include "battle/CardType.h"

#include <algorithm>
#include <iterator>
#include <utility>

CardType ReadCardType(std::string_view code) {
    using enum CardType;
    static constexpr std::pair<std::string_view, CardType> Codes[] = {
        {"a", Ability},      {"c", Potion}, {"s", State},   {"i", Nature},    {"r", Vengeance},
        {"w", Weapon},       {"m", Armor},  {"o", Gear},    {"rc", Resource}, {"rq", Relic},
        {"wl", Battlefield}, {"wa", Ally},  {"wb", Banner}, {"wm", Landmark}};
    const auto found = std::ranges::find(Codes, code, &std::pair<std::string_view, CardType>::first);
    return found == std::end(Codes) ? None : found->second;
}

#pragma once
#include "state/codes/CardCodes.h"
#include "state/codes/HeroEffect.h"

#include <optional>
#include <string>
#include <string_view>

// Translates the server's codes. An unknown code gives NA, None or no value.
namespace ServerConst {

CardMainType ToCardType(std::string_view code);    // "w"
CardSubType ToCardSubType(std::string_view code);  // "we"
HeroClass ToHeroClass(std::string_view text);      // looks only at the first letter, upper or lower case
HeroClass ToHeroClass(char letter);                // only lower case counts
// Looks only at the first letter, upper or lower case: C gold, G gems, W war tokens, R resources.
MoneyType ToMoneyType(std::string_view text);
MoneyType ToMoneyType(char letter);  // only upper case counts
DetailedCardType ToOldCardType(std::string_view subType);

// Translates a card's type in compact records: "a", "cr".
std::optional<DetailedCardType> Short2CardType(std::string_view code);
// Translates an effect in cards and hero records: "cm", "st".
std::optional<HeroEffect> Short2Effect(std::string_view key);
// Where a type stands in lists; those without a place come last.
int TypeSortOrder(DetailedCardType type);

// The client's limits for decks; the game server checks decks by its own.
constexpr int RarityAllowedInDeck = 4;  // copies of one card, whatever its rarity
constexpr int Mythic = static_cast<int>(RarityType::Mythic), MythicAllowedPerClassInDeck = 2;
// The most copies of one card that a deck can hold: 4, but 2 of a mythic card, since a deck holds only 2
// mythic cards of each class.
constexpr int MostInDeck(int rarity) {
    return rarity == Mythic ? MythicAllowedPerClassInDeck : RarityAllowedInDeck;
}

}  // namespace ServerConst

#pragma once
#include "engine/data/Pattern.h"

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

// The patterns behind the texts of cards, dialogues and rewards.
namespace UtilStringHelper {

extern const engine::Pattern RX_StripTags, RX_SplitByPeriod, RX_SplitByComma, RX_SplitBySpace,
    RX_SplitBySpaces, RX_FirstLetters, RX_SmallWords, RX_Price, RX_AlphaNumSpace, RX_NegModifier,
    RX_FindVariables, RX_CardTextLineBreak, RX_Armor, RX_Damage, RX_TakeDamage, RX_Heal, RX_FirstLineNoDot,
    RX_SpriteModifier, RX_Ally_Flavor;

}  // namespace UtilStringHelper

// Marks up texts for the labels. Lengths count characters.
namespace UtilString {

// The colours of "down" and "up" marks in card texts, as "RRGGBB". The card configuration sets them.
void SetScopeColors(std::string negative, std::string positive);

std::string Plural(std::string_view text, int value);
std::string AddPossesiveS(std::string_view text);
std::string RequirementCounter(int has, int need);  // "1 / 3", in red while `has` is less than `need`
std::string FormatPrice(std::string_view text);
std::vector<std::string> SplitBy(std::string_view text, int chunkLength);
// Replaces one blank: the middle one of those that have at least 4 characters before them.
std::string InsertTextInString(std::string_view text, std::string_view insert);
std::string BreakText(std::string_view text, int maxLineLength, int minSizeFirst, int minSizeLast,
                      bool spacesOnly);
std::string CapitalParagraphs(std::string_view text, int size, int sizeLater);
std::string MarkSmallWords(std::string_view text);
// The server writes a line break as a backslash and an "n".
std::string WithLineBreaks(std::string_view text);
// Removes each pair of tags with the text in it, which shortens the names of cards.
std::string StripTags(std::string_view text);
std::string CardText(std::string_view text);
std::string AllyCardText(std::string_view text);

// The same on every device and in every run: keys of card faces and cosmetic choices depend on it.
int32_t GetStableHashCode(std::string_view text);

}  // namespace UtilString

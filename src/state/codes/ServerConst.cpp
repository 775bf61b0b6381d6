/*
 * Turns the short codes of the server's records into enum values. Main types and subtypes are
 * found by the first letters of the enum's own names, classes and money by a switch on one letter,
 * detailed types and effects by tables. The table of detailed types also holds their order in
 * lists, so that a new type gets its code and its place in one line.
 */
#include "state/codes/ServerConst.h"

#include "engine/data/Unicode.h"

#include <algorithm>
#include <limits>

namespace {

// Changes only the letters A to Z; digits, signs and other bytes come back as they are.
constexpr char Lower(char letter) {
    return letter >= 'A' && letter <= 'Z' ? static_cast<char>(letter + 'a' - 'A') : letter;
}
constexpr char Upper(char letter) {
    return letter >= 'a' && letter <= 'z' ? static_cast<char>(letter - 'a' + 'A') : letter;
}

// Finds the value whose name begins with the code, which is in lower case.
template <class Enum>
Enum ByFirstLetters(std::string_view code, size_t letters) {
    // The length must fit exactly, so "we" is no main type although War begins with w. It also
    // keeps the comparison below inside each name: the shortest, NA, has two letters.
    if (code.size() != letters) return Enum::NA;
    const auto& list = engine::ListedEnum<Enum>;
    for (size_t i = 0; i < list.Values.size(); ++i)
        if (std::equal(code.begin(), code.end(), list.Names[i].begin(),
                       [](char letter, char ofName) { return letter == Lower(ofName); }))
            return list.Values[i];
    return Enum::NA;
}

// Code is empty for a type that no short code names. A lower SortKey comes earlier in lists.
struct TypeNote {
    DetailedCardType Type;
    std::string_view Code;
    int SortKey;
};
using enum DetailedCardType;
// Merchant, with -15, comes first. Types that share a key, such as the five with -11, are equal in
// order.
constexpr TypeNote Types[] = {
    {Ability, "a", 30},
    {Consumable, "c", 30},
    {Crate, "cr", -8},
    {EquipmentWeapon, "w", 0},
    {EquipmentArmor, "m", 5},
    {EquipmentOther, "o", 7},
    {Innate, "i", 10},
    {Revenge, "r", 30},
    {ResourceCraft, "rc", 30},
    {ResourceQuest, "rq", 40},
    {Special, "s", 30},
    {Gold, "g", -10},
    {Hero, "h", -5},
    {Merchant, "e", -15},
    {Pack, "", 50},
    {WarAlly, "wa", -11},
    {WarBanner, "wb", -11},
    {WarEffect, "we", -11},
    {WarLandmark, "wm", -11},
    {WarLevel, "wl", -11},
    {WarToken, "", -9},
    {AbilityUpgrade, "u", std::numeric_limits<int>::max()},
};

}  // namespace

namespace ServerConst {

CardMainType ToCardType(std::string_view code) { return ByFirstLetters<CardMainType>(code, 1); }
CardSubType ToCardSubType(std::string_view code) { return ByFirstLetters<CardSubType>(code, 2); }

HeroClass ToHeroClass(std::string_view text) {
    // The text is cut to its first letter here, so "Mage" and "m" give the same class.
    return text.empty() ? HeroClass::None : ToHeroClass(Lower(text[0]));
}

HeroClass ToHeroClass(char letter) {
    switch (letter) {
        case 'a':
            return HeroClass::Archer;
        case 'f':
            return HeroClass::Fighter;
        case 'm':
            return HeroClass::Mage;
        case 'p':
            return HeroClass::Priest;
        case 'r':
            return HeroClass::Rogue;
        case 'x':
            return HeroClass::All;
        default:
            return HeroClass::None;
    }
}

MoneyType ToMoneyType(std::string_view text) {
    return text.empty() ? MoneyType::None : ToMoneyType(Upper(text[0]));
}

// The letters are codes, not initials of the enum's names: G is Gem, and Gold is C. The word
// "Gold" would thus come out as Gem.
MoneyType ToMoneyType(char letter) {
    switch (letter) {
        case 'C':
            return MoneyType::Gold;
        case 'G':
            return MoneyType::Gem;
        case 'W':
            return MoneyType::WarToken;
        case 'R':
            return MoneyType::Resource;
        default:
            return MoneyType::None;
    }
}

DetailedCardType ToOldCardType(std::string_view subType) {
    // Lowered first, so "Ally" and "ally" both give WarAlly.
    const std::string name = engine::ToLower(subType);
    return name == "ally"       ? WarAlly
           : name == "banner"   ? WarBanner
           : name == "landmark" ? WarLandmark
           : name == "level"    ? WarLevel
                                : NA;
}

std::optional<DetailedCardType> Short2CardType(std::string_view code) {
    // An empty code must not be compared: Pack and WarToken have empty codes in the table, and the
    // first of them would be returned.
    for (const TypeNote& note : Types)
        if (!code.empty() && note.Code == code) return note.Type;
    return {};
}

std::optional<HeroEffect> Short2Effect(std::string_view key) {
    static constexpr std::pair<std::string_view, HeroEffect> keys[] = {
        {"ca", HeroEffect::CannotAct},          {"cm", HeroEffect::CannotMove},
        {"cpc", HeroEffect::CannotPlayCards},   {"dr", HeroEffect::DefendRadius},
        {"na", HeroEffect::CannotBeAttacked},   {"npr", HeroEffect::NoPlayRarity},
        {"nt", HeroEffect::CannotBeTarget},     {"nto", HeroEffect::CannotBeTargetOther},
        {"icr", HeroEffect::IgnoreCardRange},   {"io", HeroEffect::IgnoreObstacles},
        {"prc", HeroEffect::PreventRemoveCard}, {"st", HeroEffect::Stealth},
        {"sick", HeroEffect::CannotBeHealed},
    };
    // The whole key must match, in lower case: "nt" and "nto" are different effects.
    for (const auto& [code, effect] : keys)
        if (code == key) return effect;
    return {};
}

int TypeSortOrder(DetailedCardType type) {
    for (const TypeNote& note : Types)
        if (note.Type == type) return note.SortKey;
    // Types without a line in the table, such as Text or Gems, share the last place with
    // AbilityUpgrade.
    return std::numeric_limits<int>::max();
}

}  // namespace ServerConst

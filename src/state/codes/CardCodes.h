/*
 * Defines the kinds of cards, money, elements and stats that the rest of the state code works
 * with, each with a list of its names. The values count up from 0 in the order written, so a value
 * put in the middle renumbers those after it. ServerConst.cpp finds main types and subtypes by
 * walking the name lists, so a value has to stand in both the enum and its list.
 */
#pragma once
#include "engine/data/EnumNames.h"
#include "foundation/codes/HeroClass.h"

// Numbers and names as the server and stored records use them. ServerConst.h reads letter codes.

enum class CardMainType { NA, Ability, Consumable, Equipment, Hero, Innate, Money, Pack, Resource, War };
ENUM_NAMES(CardMainType, NA, Ability, Consumable, Equipment, Hero, Innate, Money, Pack, Resource, War)

enum class CardSubType {
    // The first two letters of each name are its code in ToCardSubType, and the first match wins.
    // A new name therefore needs two first letters that no other has: "we" is Weapon, "wa" is
    // WarToken.
    NA,
    Ability,
    Ally,
    Armor,
    Banner,
    Box,
    Clan,
    Craft,
    Effect,
    Gems,
    GInstant,
    GPerma,
    Gold,
    Heal,
    Innate,
    Landmark,
    Level,
    Misc,
    Other,
    Pack,
    Power,
    Quest,
    Revenge,
    Special,
    WarToken,
    Weapon,
};
ENUM_NAMES(CardSubType, NA, Ability, Ally, Armor, Banner, Box, Clan, Craft, Effect, Gems, GInstant, GPerma,
           Gold, Heal, Innate, Landmark, Level, Misc, Other, Pack, Power, Quest, Revenge, Special, WarToken,
           Weapon)

enum class RarityType { Common, Uncommon, Rare, Epic, Mythic, None };
// Code elsewhere compares rarities as numbers: Common is 0, Rare 2, Mythic 4.
ENUM_NAMES(RarityType, Common, Uncommon, Rare, Epic, Mythic, None)

enum class ElementType { Fire, Holy, Ice, Storm, Unholy };
// There is no neutral value: 0 is Fire, so having no element must be expressed in some other way.
ENUM_NAMES(ElementType, Fire, Holy, Ice, Storm, Unholy)

enum class MoneyType { None, Gold, Gem, WarToken, Resource };
ENUM_NAMES(MoneyType, None, Gold, Gem, WarToken, Resource)

enum class Stat {
    Life,
    LifeMax,
    Power,
    PowerCost,
    PowerPerTurn,
    Move,
    Sprint,
    Armor,
    ArmorMelee,
    ArmorMissile,
    Range,
    Damage,
    DamageMelee,
    DamageMissile,
    Crit,
    Evade,
    MovesLeft,
    AttacksLeft,
    AttacksPerTurn,
    Reach,
    PotionsLeftInTurn,
};
ENUM_NAMES(Stat, Life, LifeMax, Power, PowerCost, PowerPerTurn, Move, Sprint, Armor, ArmorMelee, ArmorMissile,
           Range, Damage, DamageMelee, DamageMissile, Crit, Evade, MovesLeft, AttacksLeft, AttacksPerTurn,
           Reach, PotionsLeftInTurn)

enum class CardFilterType {
    Armor,
    Attack,
    Bleed,
    Cripple,
    Critical,
    Daze,
    Discard,
    Draw,
    ElementDamage,
    ElementResist,
    ElementWeak,
    Move,
    // Heal stands after Move, so Move is 11 and Heal 12. Sorting the names would swap the two
    // numbers.
    Heal,
    Poison,
    Remove,
    Spawn,
};
ENUM_NAMES(CardFilterType, Armor, Attack, Bleed, Cripple, Critical, Daze, Discard, Draw, ElementDamage,
           ElementResist, ElementWeak, Move, Heal, Poison, Remove, Spawn)

// The detailed types of cards. The record names them ServerCard::CardType.
enum class DetailedCardType {
    Ability,
    AbilityUpgrade,
    Consumable,
    Crate,
    EquipmentWeapon,
    EquipmentArmor,
    EquipmentOther,
    EquipmentEmpty,
    Innate,
    Revenge,
    ResourceCraft,
    ResourceQuest,
    Special,
    Text,
    Gems,
    Gold,
    GoldCounter,
    Hero,
    Merchant,
    Pack,
    WarAlly,
    WarBanner,
    WarEffect,
    WarLandmark,
    WarLevel,
    WarToken,
    IAP,
    // NA is the last value here, not the first as in the enums above: a zeroed variable means
    // Ability.
    NA,
};
ENUM_NAMES(DetailedCardType, Ability, AbilityUpgrade, Consumable, Crate, EquipmentWeapon, EquipmentArmor,
           EquipmentOther, EquipmentEmpty, Innate, Revenge, ResourceCraft, ResourceQuest, Special, Text, Gems,
           Gold, GoldCounter, Hero, Merchant, Pack, WarAlly, WarBanner, WarEffect, WarLandmark, WarLevel,
           WarToken, IAP, NA)

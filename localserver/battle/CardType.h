#pragma once
#include <string_view>

// What a card of the card list is.
enum class CardType {
    None,
    Ability,
    Potion,
    State,      // an effect on a unit, such as "Dazed"
    Nature,     // on a kind of unit for some turns after it has appeared: "Crumbling" on chests
    Vengeance,  // takes the place of a fallen hero's cards
    Weapon,
    Armor,
    Gear,  // all else that a hero wears
    Resource,
    Relic,
    Battlefield,  // this one and the next three stand in keeps
    Ally,
    Banner,
    Landmark
};

CardType ReadCardType(std::string_view code);  // None for an unknown code

#pragma once
#include <string_view>

// What a card of the card list is.
enum class CardType {
    None,
    Ability,
    Potion,
    State,      // an effect on a unit, such as "Dazed"
    Nature,     // a lasting property of a kind of unit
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

#pragma once
#include <string_view>

// What a card of the card list is.
enum class CardType {
    None,
    Ability,
    Potion,
    State,      // of a unit
    Nature,     // what somebody is by nature
    Vengeance,  // for who has fallen
    Weapon,
    Armor,
    Gear,  // what else a hero wears
    Resource,
    Relic,
    Battlefield,  // this one and the next three stand in keeps
    Ally,
    Banner,
    Landmark
};

CardType ReadCardType(std::string_view code);  // None for one that there is not

#pragma once
#include "engine/data/EnumNames.h"

// Things that are explained when the player first meets them. Stored and sent by name.
enum class HelpTrigger {
    NA,
    Cards,
    Cards0,
    ChestOpen,
    ChestFound,
    ClanQuest,
    Classes,
    DeckSize,
    EndTurn,
    Enemies,
    Equipment,
    Equipment0,
    HeroDamaged,
    HeroDead,
    HeroNew,
    Inspect,
    MoveAttack,
    OutOfCards,
    PlayCards,
    RangeAttack,
    Renown,
    ScreenCraft,
    ScreenDeck,
    SelectClassCraft,
    Skill,
};
ENUM_NAMES(HelpTrigger, NA, Cards, Cards0, ChestOpen, ChestFound, ClanQuest, Classes, DeckSize, EndTurn,
           Enemies, Equipment, Equipment0, HeroDamaged, HeroDead, HeroNew, Inspect, MoveAttack, OutOfCards,
           PlayCards, RangeAttack, Renown, ScreenCraft, ScreenDeck, SelectClassCraft, Skill)

/*
 * Defines the hero classes and lists their names for EnumNames.
 */
#pragma once
#include "engine/data/EnumNames.h"

enum class HeroClass { None, Archer, Fighter, Mage, Priest, Rogue, All };
ENUM_NAMES(HeroClass, None, Archer, Fighter, Mage, Priest, Rogue, All)

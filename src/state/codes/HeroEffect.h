#pragma once
#include "engine/data/EnumNames.h"

// Effects that may last on a unit for longer than a turn. A card may require one.
enum class HeroEffect {
    None,
    CannotAct,
    CannotBeAttacked,
    CannotBeTarget,
    CannotBeTargetOther,
    CannotMove,
    CannotPlayCards,
    DefendRadius,
    IgnoreCardRange,
    IgnoreObstacles,
    NoPlayRarity,
    PreventRemoveCard,
    Stealth,
    CannotBeHealed,
};
ENUM_NAMES(HeroEffect, None, CannotAct, CannotBeAttacked, CannotBeTarget, CannotBeTargetOther, CannotMove,
           CannotPlayCards, DefendRadius, IgnoreCardRange, IgnoreObstacles, NoPlayRarity, PreventRemoveCard,
           Stealth, CannotBeHealed)

#pragma once
#include "engine/data/EnumNames.h"

// What may lie on a unit for longer than a turn. Cards can ask for one.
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

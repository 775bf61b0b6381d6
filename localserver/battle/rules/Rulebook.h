#pragma once
#include "battle/rules/CardRules.h"
#include "battle/rules/Muster.h"

// What all battles share. It is read once and outlives them.
struct Rulebook {
    CardRules Cards{};
    ::Muster Muster{};
};

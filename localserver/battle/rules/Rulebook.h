#pragma once
#include "battle/rules/CardRules.h"
#include "battle/rules/Muster.h"

// The rules and units that all battles share. Read once, and lives longer than the battles.
struct Rulebook {
    CardRules Cards{};
    ::Muster Muster{};
};

/*
 * Mixes Seed and the increased Rolls as SplitMix64 does; even a roll with one side, which gives 0,
 * advances Rolls.
 */
#include "battle/rules/Dice.h"

int Dice::Roll(int sides) {
    std::uint64_t value = Seed + ++Rolls * 0x9E3779B97F4A7C15u;
    value = (value ^ (value >> 30)) * 0xBF58476D1CE4E5B9u;
    value = (value ^ (value >> 27)) * 0x94D049BB133111EBu;
    value ^= value >> 31;
    return sides > 1 ? int(value % std::uint64_t(sides)) : 0;
}

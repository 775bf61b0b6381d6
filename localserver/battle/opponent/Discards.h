#pragma once
#include <vector>

class Battle;
struct CardRule;

// The cards that the opponent discards: to play `card`, or at the end of its turn.
std::vector<int> Discards(const Battle& battle, const CardRule& rule, int card);
std::vector<int> Discards(const Battle& battle);

#pragma once
#include <vector>

class Battle;
struct CardRule;

// What somebody can spare who has to discard: for a card, or at the end of his turn.
std::vector<int> Discards(const Battle& battle, const CardRule& rule, int card);
std::vector<int> Discards(const Battle& battle);

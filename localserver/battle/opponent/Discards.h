#pragma once
#include <vector>

class Battle;
struct CardRule;

// What a side can spare that has to discard: for a card, or at the end of its turn.
std::vector<int> Discards(const Battle& battle, const CardRule& rule, int card);
std::vector<int> Discards(const Battle& battle);

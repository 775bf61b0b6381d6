#pragma once
#include <cstdint>

class GUICard;

// "x 3" over a card of which there are several. Nothing is said of a single one.
void ShowCardAmount(const GUICard& card, int32_t number);

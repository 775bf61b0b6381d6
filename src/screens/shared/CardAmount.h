#pragma once
#include <cstdint>

class GUICard;

// "x 3" over a card of which there are several. A single card gets no text.
void ShowCardAmount(const GUICard& card, int32_t number);

#pragma once
#include <string>

class Traveller;

// "GLD:>=:40": what the player owns, compared as clients compare it. "GLD" is gold, "GMS" gems, "CRD512"
// copies of a card.
bool Meets(const std::string& condition, const Traveller& traveller);

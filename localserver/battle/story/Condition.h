#pragma once
#include <string>

class Traveller;

// Compares what the player owns, as clients do: "GLD:>=:40". "GLD" is gold, "GMS" gems, "CRD512" copies of
// card 512.
bool Meets(const std::string& condition, const Traveller& traveller);

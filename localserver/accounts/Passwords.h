#pragma once
#include <string>
#include <vector>

// A password as it is stored: without blanks around it, and with each accented letter as one character,
// however the keyboard sends it.
std::string TidyPassword(const std::string& typed);
// The texts that may have been stored for what the player types, the tidy one first: older accounts have
// theirs as it was typed.
std::vector<std::string> SpellingsOf(const std::string& typed);

#pragma once
#include <string>
#include <vector>

// A password in the form that is hashed: without blanks around it, and with each accented letter as one
// character, however the keyboard sends it.
std::string TidyPassword(const std::string& typed);
// The forms of a typed password to compare with the stored hash, the tidy one first: older accounts have the
// hash of the text as it was typed.
std::vector<std::string> SpellingsOf(const std::string& typed);

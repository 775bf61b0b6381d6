#pragma once
#include <string>
#include <vector>

// A password as it is kept: without the blanks that were pasted around it, and with each accent as one
// letter, whichever way a keyboard writes it.
std::string TidyPassword(const std::string& typed);
// All that may have been kept of what the player types, the tidy one first: older accounts have theirs as it
// was typed.
std::vector<std::string> SpellingsOf(const std::string& typed);

#pragma once
#include <string>
#include <string_view>

// The names of players and clans.
namespace Names {

// The sender's name on the server's own messages to players.
constexpr std::string_view OfServer = "Quillvane";

// The text without blanks around it, and with one space for each run of blanks inside.
std::string Tidy(std::string_view text);
// The text without the blanks around it, which often come with pasted text.
std::string Trim(std::string_view text);
// Whether the names read or look alike: "Ida" and "ida", "Ill" and "lll".
bool AreSame(std::string_view name, std::string_view other);
// Whether the name begins like the server's. No player and no clan may have such a name.
bool SoundsLikeServer(std::string_view name);

}  // namespace Names

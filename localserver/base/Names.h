#pragma once
#include <string>
#include <string_view>

// How players and clans may be called.
namespace Names {

// What the server signs its own letters with.
constexpr std::string_view OfServer = "Quillvane";

// With one blank between the words and none around them, whichever blanks they were.
std::string Tidy(std::string_view text);
// Without the blanks around it, as they come with what is pasted.
std::string Trim(std::string_view text);
// Whether people take them for one name.
bool AreSame(std::string_view name, std::string_view other);
// Whether people would take it for the server's. No player and no clan is called so.
bool SoundsLikeServer(std::string_view name);

}  // namespace Names

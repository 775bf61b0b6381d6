#pragma once
#include "base/Json.h"

#include <string>

class Veterans;
class Fight;
struct Profile;
struct Request;

// How far a victory has brought the player.
struct Progress {
    Json Told = Json::Object();  // "next" of the battle's last element
    bool IsComplete = false;     // the last level of the area is behind the player
    bool IsAgain = false;        // the player had completed the area before this battle
    bool HasWon = false;         // and had won this level
    enum class Ending { None, Lost, Met };
    Ending Challenge = Ending::None;  // decided by this battle

    // Whether a battle that is won now counts for its challenge.
    static bool KeepsTo(const std::string& challenge, const Fight& fight, const Veterans& veterans);
    // Whether the player has won this level on an earlier walk, or in an earlier telling of the story.
    static bool HadWon(const Profile& player, int area, int level);
    // Writes it into the player's profile.
    static Progress After(Request& request, const Fight& fight, const Veterans& veterans);
};

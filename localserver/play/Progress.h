#pragma once
#include "base/Json.h"

#include <string>

class Veterans;
class Fight;
struct Profile;
struct Request;

// The player's progress by a victory in an area.
struct Progress {
    Json Told = Json::Object();  // the value of "next" in the last element of "actions"
    bool IsComplete = false;     // the player has completed the area
    bool IsAgain = false;        // the player had completed the area before this battle
    bool HasWon = false;         // the player had won this level before, in this playthrough of the story
    enum class Ending { None, Lost, Met };
    Ending Challenge = Ending::None;  // how this battle has decided the challenge

    // Whether the battle still meets the conditions of its challenge.
    static bool KeepsTo(const std::string& challenge, const Fight& fight, const Veterans& veterans);
    // Whether the player has won this level in an earlier playthrough of the story, or in an area that he has
    // completed in the present one. A victory in an area that he has not completed yet does not count.
    static bool HadWon(const Profile& player, int area, int level);
    // Updates the player's profile after a level that he has won, or passed without a victory.
    static Progress After(Request& request, const Fight& fight, const Veterans& veterans);
};

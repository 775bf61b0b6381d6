#pragma once
#include "base/Json.h"

#include <string>
#include <vector>

class Fight;
class Veterans;
struct Request;

// What a victory brings besides experience: it is paid here, and written down as clients show it.
namespace Victory {

// Adds to the summary, and to what the last element of the battle tells at once.
void Settle(Request& request, const Fight& fight, const Veterans& veterans, const Json& rewards,
            Json& summary, Json& last);
// A level without a fight: the player is on the next one already, or back on the map, and nobody sees a
// summary. What is complete with it is paid into his inbox. Returns the last element.
Json Pass(Request& request, const Fight& fight, const Veterans& veterans);
// How the quests and events stand now that have counted these deeds: "qUpd"; null without any.
Json CountOf(Request& request, const std::vector<std::string>& deeds);

}  // namespace Victory

#pragma once
#include "base/Json.h"

#include <string>
#include <vector>

class Fight;
class Veterans;
struct Request;

// Gives the rewards of a victory besides experience, and writes them in the form that clients show.
namespace Victory {

// Adds keys to the summary, and to `last`, the last element of "actions".
void Settle(Request& request, const Fight& fight, const Veterans& veterans, const Json& rewards,
            Json& summary, Json& last);
// Called when the player has passed a level without a victory. Clients show no summary then, so the rewards
// of a completed area come into his inbox. Returns keys for the last element of "actions".
Json Pass(Request& request, const Fight& fight, const Veterans& veterans);
// The present state of the quests and events that have counted these deeds: "qUpd"; null without deeds.
Json CountOf(Request& request, const std::vector<std::string>& deeds);

}  // namespace Victory

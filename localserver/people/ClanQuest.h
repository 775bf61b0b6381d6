#pragma once
#include "base/Json.h"
#include "play/AttackPoints.h"

#include <cstdint>
#include <string>

struct Clan;
struct Profile;
struct Request;
struct World;

// A place that a whole clan conquers together: each battle that a member wins there adds to its life, until
// the total is reached. Who has added how much stands in the clan's own "Quest".
namespace ClanQuest {

inline constexpr AttackPoints Attacks{.Kind = "clan"};

// "as" of the clan.
Json Section(const World& world, const Clan& clan, std::int64_t now);
// Who has added how much: {"id", "un", "s"}.
Json Scores(const World& world, const Clan& clan, int area, std::int64_t now);

// Why no battle there can bring the player a share now, in words for him; empty if one can.
std::string WhyNoShare(const World& world, const Profile& player, std::int64_t now);
// Refuses a player who may not fight there now. Returns what the battle is for: the stakes of its occasion.
Json Enter(const Request& request, int area);
// The player has won a battle there. It counts for the clan and the quest for which he went in, or for none;
// the first one begins the quest. Returns how far it is, in words for him.
std::string Count(Request& request, int area, const Json& stakes);
// Once the total is reached, all who have a share in it have earned it.
void Decide(World& world, std::int64_t now);
// Older servers have kept all this with the players.
void TakeOver(World& world);

}  // namespace ClanQuest

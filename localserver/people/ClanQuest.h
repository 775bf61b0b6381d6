#pragma once
#include "base/Json.h"
#include "play/AttackPoints.h"

#include <cstdint>
#include <string>

struct Area;
struct Clan;
struct Profile;
struct Request;
struct World;

// The quest of a clan. Each battle that a member wins in the clans' area adds a point, which clients call
// "life". When the clan has as many points as the area's `life`, those who have won a battle, and all who
// were members at the beginning, get the area's rewards. `Clan::Quest` stores the points of each member.
namespace ClanQuest {

inline constexpr AttackPoints Attacks{.Kind = "clan"};

// The key "as" of a clan.
Json Section(const World& world, const Clan& clan, std::int64_t now);
// How much each member has added: {"id", "un", "s"}.
Json Scores(const World& world, const Clan& clan, int area, std::int64_t now);

// Why a battle in the area cannot earn the player a reward now, in words for him; empty if it can.
std::string WhyNoShare(const World& world, const Profile& player, std::int64_t now);
// Refuses a player who may not fight there now. Returns the "stakes" of the battle: the clan and the quest
// for which it counts.
Json Enter(const Request& request, const Area& area);
// Counts a battle that the player has won there, if its clan and quest are still his. The first victory
// begins the quest; but in a clan that a villager leads, one begins each week. Returns the state of the
// quest, in words for him.
std::string Count(Request& request, const Area& area, const Json& stakes);
// Gives the rewards of quests whose total is reached.
void Decide(World& world, std::int64_t now);
// Reads the quests of older servers, which were stored with the players.
void TakeOver(World& world);

}  // namespace ClanQuest

#pragma once
#include "base/Json.h"
#include "play/AttackPoints.h"

#include <cstdint>

struct Profile;
struct Request;
struct World;

// How a player stands in the war: what the player's own raids and those on his keep have made of him. All of
// it lies in the player's WarRecord.
namespace Standing {

inline constexpr int FirstScore = 1000;
inline constexpr AttackPoints Raids{.Kind = "war"};  // that he can still begin

// The war takes nobody with fewer than three heroes of some experience.
bool MayRaid(const Profile& player);
// Three raids are enough for a player who has not heard of them yet, and so are three in a day that have
// robbed him. Those that are under way count.
bool IsLeftInPeace(const Profile& player, std::int64_t now);
// The player takes part in the war, somebody defends the keep, and nobody has to leave it in peace.
bool MayBeRaided(const World& world, const Profile& player, std::int64_t now);
int ScoreOf(const Profile& player);
int StashOf(const Profile& player);  // the gold in the player's keep
// The player's place in the ranking with the score that he has here, counted from 1; so has the other one.
int PlaceOf(const World& world, const Profile& player, const Profile* other = nullptr);
// Finds out where the player stands, if he has taken part at all. He sees his place and its prize, so the
// week pays him.
void Rank(Request& request);
// The keys of "campaign" that clients read of it.
Json Section(const Profile& player, std::int64_t now);

// A raid on the player's keep begins: of its "gold" what is there is out of the owner's reach until it is
// over, "aside". The raider has been promised all of it.
void LayAside(Profile& player, Json& stakes);
// This attacker fights on while the owner is answered. If he never comes back, the owner has his gold back on
// the next day; the attacker still gets what he was promised.
void Await(Profile& player, int attacker, const Json& stakes, std::int64_t now);
void TakeBack(Profile& player, std::int64_t now);
// The raid is over. Returns what is still laid aside for it.
std::int64_t EndStakes(Profile& player, int attacker, const Json& stakes);
// The player has raided somebody.
void Attack(Profile& player, bool isWon, std::int64_t score);
// Somebody has raided the player.
void Defend(Profile& player, bool isHeld, std::int64_t score, std::int64_t gold);

// The player can read of a raid, as clients know it: "u" has raided him in his battle "b".
void AddReport(Profile& player, Json report);
Json FindReport(const Profile& player, int attacker, int battle);  // or null
bool HasHeldToday(const Profile& player, int attacker, std::int64_t now);
// All that have changed something, and how the player stands after them.
Json Defences(const Profile& player, std::int64_t now);
// Tells the player so, and up to when: "defenses" and "lr".
void Tell(Request& request, Json& reply);
bool HasNews(const Profile& player);  // of a raid that the player was not told of

void TakeStash(Request& request);  // all that the player sees there
// Brings all raids back for gems, a few times a day.
void Refill(Request& request);
Json Refills(const Profile& player, std::int64_t now);  // those of today, as an entry of "tr"

}  // namespace Standing
